// What belongs to the fourth base so far: the seat that rides up into its roof, and the cap that opens like a
// beak.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

void seat(Drawing& d, double awake, double t) {
    for (double side : {-1.0, 1.0}) // coils on both sides of the back
        for (int winding = 0; winding < 4; ++winding) {
            double y = 10 + winding * 4;
            bool lit = awake * 4 > 3 - winding && std::cos(t * TURN + winding * 1.6) > -0.3;
            d.capsule({18 + side * 12 - 2, y, 2}, {18 + side * 12 + 2, y, 2}, 1.5, 1.5,
                      lit ? Ink{ENERGY, 0.1, 0, true} : Ink{BRASS, 0, 0.4});
        }
    d.capsule({18, 8, 0}, {18, 25, 0}, 6, 6.5, {CLOTH, -0.2});
    d.capsule({11, 29, 6}, {25, 29, 6}, 3, 3, {CLOTH, -0.12});
    d.capsule({7, 34, 4}, {29, 34, 4}, 2.4, 2.4, {STEEL, -0.06, 0.5});
    for (double side : {-1.0, 1.0}) d.ball({18 + side * 12, 6.4, 5}, {2.4, 2.4, 2}, {STEEL, 0.06, 0.6});
}

// The left half; the right one is its mirror image. A stronger one has more ribs and a longer beak.
void cap(Drawing& d, int level, bool glows) {
    double high = 20 + level * 2.5;
    for (int rib = 0; rib <= 2 + level; ++rib) {
        double far = 0.15 + 0.85 * rib / (2 + level), x = 44 - 38 * std::sin(far * 1.5),
               top = 44 - high * (1 - far * far * 0.8);
        if (glows)
            d.capsule({x, top, 4}, {x + 1, 41, 4}, 0.8, 0.8, {ENERGY, 0.2, 0, true});
        else
            d.capsule({x, top, 0}, {x + 1, 42, 0}, 3.6, 3.6, {rib % 2 ? PLATE : DOME, -0.04, 0.4});
    }
    if (glows) return;
    d.capsule({44, 44 - high - 3 - level, 6}, {44, 42, 6}, 1.4, 2.6, {TRIM, 0.04, 0.5});
    d.capsule({5, 43, 8}, {45, 43, 8}, 2.4, 2.4, {STEEL, -0.02, 0.5});
}

const Recipe RECIPE([](Album& album) {
    album.sheet("station", 36, 38)
        .animation("idle", 1)
        .draw([](Drawing& d, double) { seat(d, 0, 0); })
        .animation("on", 8, 12, Once)
        .draw([](Drawing& d, double t) { seat(d, t, t); })
        .animation("off", 6, 12, Once)
        .draw([](Drawing& d, double t) { seat(d, 1 - t, t); });
    for (int level = 0; level < 5; ++level) {
        album.picture("cap" + std::to_string(level), 48, 48, [=](Drawing& d) { cap(d, level, false); });
        album.picture("cap_glow" + std::to_string(level), 48, 48,
                      [=](Drawing& d) { d.outlined = false, cap(d, level, true); });
    }
});
} // namespace
