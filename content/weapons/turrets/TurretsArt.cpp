// The automatic guns: a short twin barrel in a fork, on a round foot.
#include "art/Album.h"

namespace {
const Recipe RECIPE([](Album& album) {
    // Draws the gun with its barrels at a moment of the recoil: kick is 0 at rest and falls from 1
    // during a shot. While firing, the left barrel starts 3 pixels back and slides forward as the
    // right one slides back. The factor (kick > 0) keeps both tips level at rest, where 1 - kick
    // would otherwise pull the right one back.
    auto gun = [](Drawing& d, int size, double kick) {
        double thick = 1.7 + size * 0.35;
        for (double side : {-1.0, 1.0}) {
            double x = 12 + side * (2.6 + size * 0.3),
                   tip = 4 + (side < 0 ? kick : 1 - kick) * 3 * (kick > 0);
            d.capsule({x, tip, 2}, {x, 18, 2}, thick, thick + 0.3, {STEEL, 0.04, 0.5});
            d.capsule({x, tip, 4}, {x, tip + 1.6, 4}, thick + 0.4, thick + 0.4,
                      {size < 3 ? BRASS : DANGER, 0.04, 0.5});
        }
        d.slab({{7, 14}, {17, 14}, {18, 22}, {6, 22}}, 6, 1.6, {PLATE, 0, 0.5}, {-0.2, -0.3, 1});
        // The flash sits before the left barrel, at 12 - 2.6 = 9.4 for size 0, and lasts while t
        // is below 0.4.
        if (kick > 0.6) d.ball({9.4, 2.6, 6}, {2.4, 3, 1}, {FIRE, 0.26, 0, true});
    };
    auto& guns = album.sheet("gun", 24, 26);
    for (int size = 0; size < 4; ++size) // size of the barrels
        guns.animation("rest" + std::to_string(size), 1)
            .draw([=](Drawing& d, double) { gun(d, size, 0); })
            .animation("fire" + std::to_string(size), 4, 24, Once)
            .draw([=](Drawing& d, double t) { gun(d, size, 1 - t); });
    album.picture("foot", 20, 12, [](Drawing& d) {
        // This limit is meant for the dome alone; 1e9 then moves it out of reach of the bar and
        // the lamp.
        d.bottom = 10;
        d.ball({10, 10, 2}, {7.5, 7, 5}, {DOME, -0.02, 0.5});
        d.bottom = 1e9;
        d.capsule({3, 10, 6}, {17, 10, 6}, 1.5, 1.5, {TRIM, 0, 0.4});
        d.ball({10, 5.5, 8}, {1.4, 1.4, 1}, {LAMP, 0.2, 0, true});
    });
});
} // namespace
