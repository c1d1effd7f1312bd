// The tick: a blister on six legs. It glows inside when it is about to burst.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double X = 16, GROUND = 23;

// `up` and `crouch` shift the body in opposite directions: `up` counts in pixels, while a full
// crouch of 1 lowers it by 2.
struct Pose {
    double run = 0, up = 0, crouch = 0; // run: phase of its legs, 0 to 1
    double tilt = 0, swell = 0, glow = 0;
    bool awake = true;
};

void tick(Drawing& d, const Pose& p) {
    double y = GROUND - 5 - p.up + p.crouch * 2;
    for (int leg = 0; leg < 6; ++leg) {
        // leg / 2 is an integer division that gives the pair, 0 to 2, and leg % 2 gives the side.
        // Pairs follow each other by a third of a step, and the two sides are half a step apart.
        double z = leg % 2 ? 5 : -5, swing = std::sin((p.run + leg / 2 * 0.33 + (leg % 2) * 0.5) * TURN);
        double root = (leg / 2 - 1) * 2.4, foot = root * 1.9 + swing * 1.6;
        Vec3 knee{X + root * 1.6, y - 1.6 - p.crouch, z},
            toe{X + foot, std::min(GROUND - 0.4, y + 5 - p.up * 0.1), z};
        // Off the ground, the toes hang below the body instead of reaching for the floor.
        if (p.up > 0) toe.y = y + 3.5;
        d.capsule({X + root, y + 1, z}, knee, 0.8, 0.7, {HIDE, z > 0 ? 0.05 : -0.15});
        d.capsule(knee, toe, 0.7, 0.5, {HIDE, z > 0 ? 0.05 : -0.15});
    }
    // A full swell widens the blister from 4.4 to 7. Its centre rises by 1 at the same time, so it
    // grows mostly upward.
    double r = 4.4 + p.swell * 2.6;
    d.ball({X - 0.6, y - 0.6 - p.swell, 0}, {r, r * 0.92, r}, {SLIME, 0.1 + p.glow * 0.3, 0.7, p.glow > 0.85},
           p.tilt);
    // A middling glow shows as a core in front of the blister. Above 0.85 the blister itself
    // lights up, and the core is left out.
    if (p.glow > 0.2 && p.glow <= 0.85)
        d.ball({X - 0.6, y - 0.6 - p.swell, r + 2}, {r * 0.45, r * 0.4, 1}, {DANGER, 0.1, 0, true});
    d.ball({X + 3.6 + p.swell, y + 0.8, 4}, {2.3, 2, 2}, {HIDE, 0.05, 0.3});
    if (p.awake) d.ball({X + 4.6 + p.swell, y + 0.4, 7}, {0.9, 0.9, 1}, {DANGER, -0.05, 0, true});
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("tick", 32, 32);
    sheet.animation("walk", 6, 16).draw([](Drawing& d, double t) {
        tick(d, {.run = t, .up = std::abs(std::sin(t * TURN)) * 0.6});
    });
    // The tick leaves the ground after 0.4 s and lands at 1.4 s.
    sheet.animation("jump", 14, 10, Once).draw([](Drawing& d, double t) {
        // Seconds since the jump began: the last of 14 frames, at 10 a second, starts at 1.3 s.
        // This ties the switch at 0.4 to the delay of the leap in Tick.cpp.
        double s = t * 1.3;
        // The half sine sinks into the crouch and comes up again just as the tick takes off.
        if (s < 0.4)
            tick(d, {.crouch = std::sin(s / 0.4 * TURN / 2), .tilt = -0.3, .glow = 0.3});
        else
            tick(d, {.run = s * 2,
                     .up = 3,
                     .tilt = (s - 0.4) * 1.4 - 0.7,
                     .swell = (s - 0.4) * 0.2,
                     .glow = 0.4});
    });
    sheet.animation("explode", 12, 14, Once).draw([](Drawing& d, double t) {
        int frame = int(t * 11 + 0.5);
        // The burst begins in frame 7, which must equal blastFrame in Tick.h. Before it, odd
        // frames swell and glow more, so the tick throbs: frame 5 has a swell of 0.96, frame 6 of
        // 0.86.
        if (frame < 7)
            return tick(d,
                        {.run = 0.2, .swell = frame / 7.0 + (frame % 2) * 0.25, .glow = frame % 2 ? 1 : 0.6});
        double out = (frame - 7) / 4.0; // how far a ring of slime has flown, 0 to 1
        if (out >= 1) return;
        // Only frames 7 and 8 have a flash, with `out` at 0 and 0.25. Its width falls from 9 to 6.
        if (out < 0.3) d.ball({X, GROUND - 6, 0}, {9 - out * 12, 8 - out * 12, 5}, {SLIME, 0.5, 0.4, true});
        // Nine drops evenly around the centre fly outward and shrink. Frame 11 has `out` = 1 and
        // is empty.
        for (int drop = 0; drop < 9; ++drop) {
            double a = drop * TURN / 9, r = 5 + out * 8;
            d.ball({X + std::cos(a) * r, GROUND - 6 + std::sin(a) * r * 0.8, 1},
                   {2.4 - out * 2, 2.2 - out * 2, 2}, {SLIME, 0.15, 0.5});
        }
    });
    sheet.animation("hit", 4, 14).draw([](Drawing& d, double t) {
        tick(d, {.run = t * 2, .up = 0.5, .tilt = std::sin(t * TURN) * 0.5, .awake = t < 0.5});
    });
    sheet.animation("die", 7, 16, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        // The body spreads from 4 to 9 while its height sinks to nothing, like a puddle.
        double wide = 4 + t * 5, high = 4 * (1 - t);
        d.bottom = GROUND;
        d.ball({X, GROUND - high * 0.6, 0}, {wide, high + 0.6, 4}, {SLIME, 0.05, 0.6});
        for (double side : {-1.0, -0.3, 0.5, 1.0})
            d.capsule({X + side * 3, GROUND - 1, 2}, {X + side * (5 + t * 4), GROUND - 4 * (1 - t), 2}, 0.6,
                      0.4, {HIDE});
    });
});
} // namespace
