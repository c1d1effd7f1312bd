// One plate of the armour, in four strengths, each with a glowing version. It lies along the rail, its upper
// side outward.
#include "art/Album.h"

namespace {
constexpr int WIDTH = 26, HEIGHT = 16;

void plate(Drawing& d, int strength, bool isLit) {
    double high = 5 + strength * 1.6, foot = HEIGHT / 2.0 + 3;
    d.slab({{3, foot - high}, {WIDTH - 3.0, foot - high}, {WIDTH - 1.0, foot}, {1, foot}}, 2 + strength, 1.5,
           {strength < 2 ? STEEL : PLATE, isLit ? 0.2 : -0.02 + strength * 0.02, 0.5}, {0, -0.5, 1});
    if (strength > 1) d.capsule({3, foot - high, 6}, {WIDTH - 3.0, foot - high, 6}, 1, 1, {TRIM, 0.04, 0.5});
    for (double x : {5.0, WIDTH / 2.0, WIDTH - 5.0})
        d.ball({x, foot - high / 2, 8}, {1.3, 1.3, 1},
               isLit ? Ink{ENERGY, 0.3, 0, true} : Ink{BRASS, 0.1, 0.5});
}

const Recipe RECIPE([](Album& album) {
    album.sheet("plate", WIDTH, HEIGHT).grid(8, 1, [](Drawing& d, int column, int) {
        plate(d, column / 2, column % 2);
    });
});
} // namespace
