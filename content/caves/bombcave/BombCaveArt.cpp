// A round bomb with a short fuse, the hook it hung on, and its explosion.
#include "content/caves/CaveArt.h"
#include "content/drop/Outline.h"
#include <cmath>

namespace {
void hook(Drawing& d) {
    hangingRock(d, 71, 5);
    rubble(d, 72, 5);
    d.capsule({24, 0, 0}, {24, 9, 0}, 0.9, 0.9, {STEEL, 0.05, 0.4});
    // The arc covers 4.4 of the 6.28 radians of a full circle, which leaves the hook open.
    d.ring({24, 11.5, 0}, {2.6, 2.6}, 0.9, {STEEL, 0.05, 0.4}, 5.2, 9.6);
    // A faded warning sign.
    d.slab({{5, 27}, {17, 25}, {17.5, 37}, {5.5, 38}}, -2, 1, {WARNING, -0.18, 0.1}, {0, -0.2, 1});
    d.write(10, 29, "!", WARNING, 6);
    d.capsule({11, 38, -3}, {12, 47, -3}, 0.9, 0.9, {BARK, 0.05});
}
// x and y are the centre of the ball. The light in front has three looks: a glow of 0 makes it
// plain steel, while 0.05 and 1 make it a lit warning colour with a brightness of 0.065 and 0.35.
void bomb(Drawing& d, double x, double y, double size, double glow) {
    d.ball({x, y, 0}, {size, size, size}, {RUBBER, 0.06, 0.9});
    // turn only selects which axis is narrow. The two ellipses look like bands that cross on the
    // front of the ball.
    for (double turn : {0.0, 1.5708})
        d.ring({x, y, size * 0.6},
               {turn > 0 ? size * 0.45 : size * 0.98, turn > 0 ? size * 0.98 : size * 0.45}, 0.7,
               {BRASS, 0.02, 0.4});
    d.slab(
        {{x - 2, y - size - 1.5}, {x + 2, y - size - 1.5}, {x + 2.4, y - size + 1}, {x - 2.4, y - size + 1}},
        4, 1, {BRASS, 0.1, 0.4});
    d.ball({x, y, size + 2}, {2.1, 2.1, 1},
           {glow > 0 ? WARNING : STEEL, glow > 0 ? 0.05 + 0.3 * glow : 0.05, 0, glow > 0});
}
void flame(Drawing& d, double t) {
    for (int i = 0; i < 9; ++i) {
        // along runs from 0 at the bomb to 1 at the tip. The flame has its full reach of 36 from t
        // = 0.42 on. The tip fades first: at t = 0.5 its fade is 0.3, while that of the first ball
        // is still 0.55.
        double along = i / 8.0, reach = 36 * std::min(1.0, t * 2.4),
               fade = std::max(0.0, 1 - t * 0.9 - along * 0.25);
        // t is cut to whole steps for the grain, so the sizes jump from step to step and the flame
        // flickers.
        double size = (7.5 - 4 * along) * fade * (0.7 + 0.5 * grain(i, int(t * 20), 4));
        if (size < 0.6) continue;
        Vec3 at{5 + along * reach, 16 + (grain(i, 3 + int(t * 12), 5) - 0.5) * 9 * along, double(i)};
        d.ball(at, {size * 1.3, size, size},
               {t > 0.55 ? SMOKE : BLAST, 0.1 + 0.3 * (1 - t) - along * 0.1, 0, t < 0.6});
    }
}

const Recipe RECIPE([](Album& album) {
    album.picture("hook", 48, 48, hook);
    album.sheet("hanging", 24, 30).animation("default", 8, 6).draw([](Drawing& d, double t) {
        // One full sine turn per run lets the animation repeat without a jump. The ring follows
        // only 0.3 of the bomb's sway, since it sits close to the hook.
        double sway = std::sin(t * 6.283);
        d.ring({12 + sway * 0.3, 3.5, 0}, {2, 2}, 0.7, {STEEL, 0.1, 0.4});
        bomb(d, 12 + sway, 17, 8.6, 0);
    });
    album.sheet("bomb", 20, 22)
        .animation("normal", 1)
        .draw([](Drawing& d, double) { bomb(d, 10, 12, 7, 0); })
        .animation("activated", 6, 10)
        .draw([](Drawing& d, double t) { bomb(d, 10, 12, 7, t < 0.5 ? 1 : 0.05); });
    for (auto [name, line] : {std::pair{"bomb_focus", TAKE_IT}, {"bomb_carried", TAKEN}})
        album.picture(name, 20, 22, [line](Drawing& d) {
            // The size of the picture and the position of the bomb match those of the "normal"
            // animation, so that the outline lies exactly around it.
            outline(d, [](Drawing& inner, double) { bomb(inner, 10, 12, 7, 0); }, 0, line);
        });
    // The flame points right, which is angle 0, so each explosion can turn it by the angle of its
    // own direction.
    album.sheet("flame", 48, 32).animation("default", 10, 16, Once).draw(flame);
});
} // namespace
