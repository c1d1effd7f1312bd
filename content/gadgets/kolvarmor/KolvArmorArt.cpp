// One plate of the armour, in four strengths, each with a glowing version. It lies along the rail, its upper
// side outward.
#include "art/Album.h"

namespace {
constexpr int WIDE = 26, HIGH = 16;

void plate(Drawing& d, int strength, bool isLit) {
    double high = 5 + strength * 1.6, foot = HIGH / 2.0 + 3;
    d.slab({{3, foot - high}, {WIDE - 3.0, foot - high}, {WIDE - 1.0, foot}, {1, foot}}, 2 + strength, 1.5,
           {strength < 2 ? STEEL : PLATE, isLit ? 0.2 : -0.02 + strength * 0.02, 0.5}, {0, -0.5, 1});
    if (strength > 1) d.capsule({3, foot - high, 6}, {WIDE - 3.0, foot - high, 6}, 1, 1, {TRIM, 0.04, 0.5});
    for (double x : {5.0, WIDE / 2.0, WIDE - 5.0})
        d.ball({x, foot - high / 2, 8}, {1.3, 1.3, 1},
               isLit ? Ink{ENERGY, 0.3, 0, true} : Ink{BRASS, 0.1, 0.5});
}

const Recipe RECIPE([](Album& album) {
    album.sheet("plate", WIDE, HIGH).grid(8, 1, [](Drawing& d, int column, int) {
        plate(d, column / 2, column % 2);
    });
});
} // namespace
