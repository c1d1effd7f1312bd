// A wooden case with iron bands, so that each of its pieces is recognisable.
#include "art/Album.h"

namespace {
const Recipe RECIPE([](Album& album) {
    album.picture("case", 48, 48, [](Drawing& d) {
        d.slab({{1, 1}, {47, 1}, {47, 47}, {1, 47}}, 0, 2, {BARK, 0.05});
        for (double y : {12.0, 24.0, 36.0}) d.capsule({3, y, 1}, {45, y, 1}, 0.7, 0.7, {BARK, -0.2});
        for (double x : {8.0, 40.0})
            d.slab({{x - 3, 1}, {x + 3, 1}, {x + 3, 47}, {x - 3, 47}}, 4, 1, {STEEL, 0, 0.4});
        for (double x : {8.0, 40.0})
            for (double y : {6.0, 24.0, 42.0}) d.ball({x, y, 6}, {1.4, 1.4, 1}, {BRASS, 0.15, 0.6});
        d.ball({24, 24, 4}, {7, 7, 2}, {LAMP, 0});
    });
});
} // namespace
