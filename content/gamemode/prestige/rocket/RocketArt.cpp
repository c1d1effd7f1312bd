// A launch pad: a hatch in a ring of steel, and the stubby rocket below it.
#include "art/Album.h"
#include <cmath>

namespace {
constexpr int WIDTH = 44, HEIGHT = 40;
constexpr double MIDDLE = 22, GROUND = 34;

// `foot` is the lower end of the fins, and y grows downwards. The nose reaches up to foot - 22.6,
// which is why `emerge` starts the rocket 22 lower.
void hull(Drawing& d, double x, double foot) {
    for (double side : {-1.0, 1.0})
        d.slab({{x + side * 4, foot - 8}, {x + side * 9, foot}, {x + side * 4, foot - 1}}, 0, 0.5,
               {WARNING, -0.05, 0.4}, {side * 0.4, -0.3, 1});
    d.capsule({x, foot - 5, 2}, {x, foot - 13, 2}, 5.4, 5, {BONE, 0.08, 0.6});
    d.ball({x, foot - 18, 2}, {3.6, 4.6, 3}, {WARNING, 0.05, 0.6});
    d.ball({x, foot - 11, 7}, {3.4, 3.4, 1}, {RUBBER, -0.2, 0.4});
}

void back(Drawing& d, double) {
    // Only the far half of the ring. `front` draws the near half, so that a rocket can stand
    // between the two.
    d.ring({MIDDLE, GROUND, -6}, {17, 5}, 2, {STEEL, -0.14, 0.3}, 3.14, 6.28);
    d.ball({MIDDLE, GROUND, -8}, {14, 4, 1}, {RUBBER, -0.3});
    for (double side : {-1.0, 1.0}) {
        d.capsule({MIDDLE + side * 17, GROUND, -6}, {MIDDLE + side * 17, 14, -6}, 1.1, 0.9,
                  {STEEL, -0.1, 0.3});
        d.ball({MIDDLE + side * 17, 13, -5}, {1.5, 1.5, 1}, {DANGER, 0.1, 0, true});
    }
}
// The hatch's two leaves slide apart, and the rocket comes up.
void emerge(Drawing& d, double t) {
    // The leaves are fully open at t = 0.4, while the rocket starts at 0.3, when they are open by
    // three quarters. At t = 0 the hatch is closed and no rocket is drawn, which also serves as
    // the picture "empty".
    double open = std::min(1.0, t * 2.5), up = std::max(0.0, (t - 0.3) / 0.7);
    d.bottom = GROUND;
    if (up > 0) hull(d, MIDDLE, GROUND + 22 - 22 * up);
    // The limit at the ground is meant for the rocket only. The leaves reach 2 below the ground,
    // so it is lifted before they are drawn.
    d.bottom = 1e9;
    for (double side : {-1.0, 1.0})
        d.slab({{MIDDLE + side * open * 13, GROUND - 1},
                {MIDDLE + side * 14, GROUND - 1},
                {MIDDLE + side * 13, GROUND + 2},
                {MIDDLE + side * open * 12, GROUND + 2}},
               4, 0.5, {STEEL, 0.05, 0.5});
}
void front(Drawing& d, double smoke) {
    d.ring({MIDDLE, GROUND, 8}, {17, 5}, 2.2, {STEEL, 0, 0.4}, 0, 3.14);
    // The lamps at the sides sit up to 2 higher, to follow the curve of the ring.
    for (int i = -2; i <= 2; ++i) d.dot(int(MIDDLE) + i * 6, int(GROUND) + 5 - std::abs(i), WARNING, 5);
    // Without smoke only the ring and its lamps remain. Otherwise seven puffs spread from the
    // middle: as `smoke` goes from 0.1 to 1, the outermost move from 7.4 to 20 away and the size
    // grows from 3.5 to 8.
    for (int puff = 0; smoke > 0 && puff < 7; ++puff) {
        double way = (puff - 3) / 3.0, size = 3 + 5 * smoke;
        d.ball({MIDDLE + way * (6 + 14 * smoke), GROUND - 1 - 4 * smoke + std::abs(way) * 3, 10},
               {size, size * 0.8, 3}, {SMOKE, 0.2 - smoke * 0.2});
    }
}

const Recipe RECIPE([](Album& album) {
    auto& pad = album.sheet("pad", WIDTH, HEIGHT);
    pad.animation("back", 1).draw(back);
    pad.animation("empty", 1).draw([](Drawing& d, double) { emerge(d, 0); });
    // `RocketHub` puts the real rocket on the pad when this animation has finished, so it must not
    // loop.
    pad.animation("emerge", 14, 10, Once).draw(emerge);
    pad.animation("front", 1).draw([](Drawing& d, double) { front(d, 0); });
    pad.animation("start", 12, 9, Once).draw([](Drawing& d, double t) { front(d, 0.1 + 0.9 * t); });

    auto& rocket = album.sheet("rocket", 22, 34);
    rocket.animation("stand", 1).draw([](Drawing& d, double) { hull(d, 11, 24); });
    rocket.animation("rocket_fly", 4, 14).draw([](Drawing& d, double t) {
        hull(d, 11, 24);
        // One full sine wave per round lets the loop close without a jump. The flame is 3 to 9
        // long and so ends at 33 at most, within the sheet's height of 34.
        double flame = 6 + 3 * std::sin(t * 6.283);
        d.capsule({11, 24, 0}, {11, 24 + flame, 0}, 3, 0.6, {FIRE, 0.04, 0, true});
        d.capsule({11, 24, 3}, {11, 24 + flame * 0.6, 3}, 1.6, 0.4, {FIRE, 0.34, 0, true});
    });
});
} // namespace
