// Icons for games in the local network and over the internet.
#include "art/Album.h"
#include <cmath>

namespace {
const Recipe RECIPE([](Album& album) {
    album.picture("near", 20, 20, [](Drawing& d) { // a house with light in it
        d.slab({{4, 9}, {16, 9}, {16, 18}, {4, 18}}, 0, 1.2, {TEXT, -0.1});
        d.slab({{10, 1.5}, {19, 10}, {1, 10}}, 3, 1.6, {TRIM, 0, 0.3}, {-0.1, -0.4, 1});
        for (int y = 12; y < 17; ++y)
            for (int x = 8; x < 12; ++x) d.dot(x, y, FRAME, y == 12 ? 5 : 7);
    });
    album.picture("far", 20, 20, [](Drawing& d) { // a globe with its lines
        d.ball({10, 10, 0}, {8.5, 8.5, 8.5}, {WATER, 0.1, 0.5});
        for (double angle = 0; angle < 6.3; angle += 0.05) {
            d.dot(int(10 + std::cos(angle) * 3.6), int(10 + std::sin(angle) * 7.4), TEXT, 6);
            if (std::abs(std::cos(angle)) * 8 < 7.6) d.dot(int(10 + std::cos(angle) * 8), 10, TEXT, 6);
        }
    });
});
} // namespace
