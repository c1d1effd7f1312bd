// A wet ledge, and the pool that has gathered below it.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <algorithm>
#include <cmath>

namespace {
void ledge(Drawing& d) {
    rubble(d, 21, 5);
    for (int i = 0; i < 12; ++i) {
        double x = 3 + i * 6, thick = 4 + 1.5 * grain(i, 1, 5) + 1.5 * std::fabs(x / 36 - 1);
        d.ball({x, 0.5 + thick + 2 * grain(i, 2, 5), -3}, {6, thick, 5},
               {i % 3 ? ROCK : MOSS, 0.02 + 0.1 * grain(i, 3, 5)});
    }
    for (double x : {16.0, 36.0, 56.0}) d.capsule({x, 8, 0}, {x, 14, 0}, 3.4, 1.4, {ROCK, 0.12, 0.5});
    for (int x = 13; x < 60; ++x) { // the pool
        double deep = 1 - std::pow((x - 36) / 24.0, 2);
        for (int y = 0; y < int(1 + 4 * deep); ++y)
            d.dot(x, 43 + y, WATER, y == 0 ? 6 - int(grain(x / 3, 1, 2) * 2) : std::max(1, 3 - y / 2));
    }
}
// A drop, heavy and slow: it gathers, stretches, and pulls itself together again.
void drop(Drawing& d, double t) {
    double pull = 0.5 - 0.5 * std::cos(t * 6.283);
    d.capsule({10, 3, 0}, {10, 9 + 2 * pull, 1}, 1.2, 3, {WATER, 0.05, 0.6});
    d.ball({10, 12 + 1.6 * pull, 2}, {5.2 - 0.5 * pull, 5.8 + 0.7 * pull, 5}, {WATER, 0.12, 1});
    d.dot(8, 10 + int(pull * 2), WATER, 7);
}

const Recipe RECIPE([](Album& album) {
    album.picture("ledge", 72, 48, ledge);
    album.sheet("drop", 20, 22).animation("default", 10, 8).draw(drop);
});
} // namespace
