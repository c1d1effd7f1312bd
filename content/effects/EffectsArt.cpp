// Small effects of battle. Drops are painted nearly white, as code gives them their colour.
#include "art/Album.h"
#include "content/effects/PuffArt.h"

namespace {
const Recipe RECIPE([](Album& album) {
    // A drop that flies to the right with its tail behind, and thins out.
    Sheet& drip = album.sheet("monster_drip_big", 24, 12);
    drip.animation("default", 9, 10, Once).draw([](Drawing& d, double t) {
        double size = 2.7 - t * 1.7, tail = 3 + t * 6;
        d.capsule({18 - tail, 6 + std::sin(t * 9), 0}, {17, 6, 0}, 0.5, size * 0.85, {TEXT, 0.2});
        d.ball({18, 6, 1}, {size, size, size}, {TEXT, 0.3, 0.5});
        if (t > 0.3) d.ball({13 - tail * 0.6, 6 - std::sin(t * 9), 0}, {1.5 - t, 1.5 - t, 1}, {TEXT, 0.2});
    });
    // A flat pool with a crown that falls back into it.
    drip.animation("splash", 4, 14, Once).draw([](Drawing& d, double t) {
        double wide = 3 + t * 2.5, high = 2.8 * (1 - t);
        d.ball({12, 6, 0}, {wide, 1.6 - t * 0.7, 2}, {TEXT, 0.2, 0.4});
        for (double side : {-1.0, 0.1, 1.0})
            if (t < 0.8)
                d.capsule({12 + side * wide * 0.5, 6, 1}, {12 + side * (wide * 0.7 + 1), 6 - high, 1},
                          1.1 - t, 0.7 - t * 0.5, {TEXT, 0.3});
    });
    album.sheet("step_dust", 12, 12).animation("default", 5, 12, Once).draw([](Drawing& d, double t) {
        smokePuff(d, t, 3);
    });
    album.sheet("smoke", 20, 20).animation("default", 7, 12, Once).draw([](Drawing& d, double t) {
        smokePuff(d, t, 5);
    });
    album.sheet("smoke_big", 44, 44).animation("default", 9, 12, Once).draw([](Drawing& d, double t) {
        smokePuff(d, t, 8);
    });
});
} // namespace
