// The relic's machine in the shaft: a ring with lights and claws, in whose middle the relic turns.
#include "art/Album.h"
#include "content/map/tile/OreArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int SIZE = 48;
constexpr double MIDDLE = SIZE / 2.0;

// The relic's machine. `awake` runs from 0 to 1; `t` turns the lights around the ring.
void machine(Drawing& d, double awake, double t) {
    d.ring({MIDDLE, MIDDLE, 0}, {18, 18}, 2.6, {STEEL, -0.24, 0.4});
    for (int i = 0; i < 8; ++i) {
        double angle = (i + 0.5) * TURN / 8, c = std::cos(angle), s = std::sin(angle);
        double light = std::clamp(awake * 8 - i, 0.0, 1.0);
        light *= 0.65 + 0.35 * std::cos(t * TURN - angle * 2);
        d.ball({MIDDLE + c * 18, MIDDLE + s * 18, 5}, {2.8, 2.8, 2}, {PLATE, -0.24, 0.4});
        if (light > 0.05)
            d.ball({MIDDLE + c * 18, MIDDLE + s * 18, 8}, {1.9, 1.9, 1},
                   {RELIC, -0.2 + light * 0.5, 0, true});
    }
    for (int i = 0; i < 4; ++i) { // claws that reach in once it runs
        double angle = (i + 0.0) * TURN / 4 + awake * 0.5, c = std::cos(angle), s = std::sin(angle);
        double reach = 15 - awake * 4.5;
        Vec3 root{MIDDLE + c * 18, MIDDLE + s * 18, 6}, tip{MIDDLE + c * reach, MIDDLE + s * reach, 4};
        d.capsule(root, tip, 2.8, 1, {TRIM, -0.04, 0.4});
    }
}

const Recipe RECIPE([](Album& album) {
    album.sheet("relic_activation", SIZE, SIZE)
        .animation("none", 1)
        .draw([](Drawing& d, double) { machine(d, 0, 0); })
        .animation("activate", 14, 12, Once)
        .draw([](Drawing& d, double t) { machine(d, t, 0); })
        .animation("running", 12, 12)
        .draw([](Drawing& d, double t) { machine(d, 1, t); })
        .animation("deactivate", 10, 12, Once)
        .draw([](Drawing& d, double t) { machine(d, 1 - t, 0); });
    album.sheet("spinning_relic", 24, 24)
        .animation("none", 1)
        .draw([](Drawing&, double) {})
        .animation("spinning", 24, 12)
        .draw([](Drawing& d, double t) { relicFind(d, 0.5 + 0.5 * std::sin(t * TURN * 2), t * TURN); });
});
} // namespace
