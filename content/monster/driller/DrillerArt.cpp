// A walking drill, as tall as the Kolv: four legs like pit props under an auger of bone.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double X = 50, GROUND = 106;

// The defaults draw a standing driller. `walk` counts gait cycles, `spin` counts steps of the
// thread, and `shake` is in pixels.
struct Pose {
    double walk = 0, stride = 9;
    // `kneel`: how low it stands. `reach`: how far the drill is ahead; below 0 it is drawn back.
    double kneel = 0, reach = 0;
    double spin = 0, shake = 0, fall = 0;
    bool awake = true;
};

void driller(Drawing& d, const Pose& p) {
    // The body moves with reach, kneel and fall, whereas the feet start from X and stay planted.
    // Kneeling lowers y by 14 pixels, from 42 to 56.
    double x = X + p.reach * 6 + p.shake, y = GROUND - 64 + p.kneel * 14 + p.fall * 70, droop = p.fall * 0.7;
    // The last line of this function sets `bottom` to a huge value again, so an early return would
    // leave the ground line set in `d`.
    d.bottom = GROUND;
    auto leg = [&](int number, double root, double z, double shade) {
        // The legs are a quarter of a cycle apart. A foot is lifted only while -sin is positive,
        // which is when it swings forward; it slides back on the ground. With `walk` 0, leg 1 is
        // flat halfway through its slide and leg 3 is 7 pixels up. A stride of 0 also stops the
        // lifting.
        double phase = (p.walk + number * 0.25) * TURN, swing = std::cos(phase) * p.stride,
               lift = std::max(0.0, -std::sin(phase)) * (p.stride > 0 ? 7 : 0);
        Vec3 hip{x + root, y + 6, z}, foot{X + root * 2.1 + swing, GROUND - 2.5 - lift + p.fall * 8, z};
        // The knee is pushed outward and up from the middle of the leg, and further when kneeling:
        // 13 pixels sideways instead of 7.
        Vec3 knee =
            (hip + foot) * 0.5 + Vec3{root > 0 ? 7 + p.kneel * 6 : -7 - p.kneel * 6, -8 - p.kneel * 2, 0};
        d.capsule(hip, knee, 4.6, 3.6, {HIDE, shade});
        d.capsule(knee, foot, 3.4, 3, {BONE, shade - 0.05, 0.2}); // the lower part of a leg
        d.ball(foot, {5, 2.6, 4}, {SHELL, shade + 0.05, 0.2});
        d.ball(knee, {4.2, 4.2, 4}, {SHELL, shade + 0.1, 0.3});
    };
    leg(1, -12, -16, -0.2), leg(3, 11, -16, -0.2);
    // The drill: a cone with a thread that runs along it.
    Vec3 root{x + 10, y + 8, 6}, tip{x + 46 - p.reach * 0.5, y + 10 + p.kneel * 0.5 + droop * 30, 6};
    d.capsule(root, tip, 11.5, 1.2, {BONE, 0.02, 0.25});
    // Seven ridges are spread evenly from root to tip, and `r` shrinks from 11.5 to 1.2 like the
    // cone. Adding 1 to `spin` moves each ridge to the place of the next, so whole numbers look
    // alike.
    for (int turn = 0; turn < 7; ++turn) {
        double s = std::fmod(turn / 7.0 + p.spin / 7, 1.0), r = 11.5 - s * 10.3;
        Vec3 middle = root + (tip - root) * s;
        d.capsule({middle.x - 1.5, middle.y - r * 0.9, 6 + r * 0.7},
                  {middle.x + 2.5, middle.y + r * 0.9, 6 + r * 0.7}, 1.6 - s * 0.7, 1.6 - s * 0.7,
                  {SHELL, -0.1, 0.2});
    }
    d.ball({x - 2, y, 0}, {20, 16, 15}, {HIDE, 0, 0.2}, -0.12 + droop);
    for (int plate = 0; plate < 4; ++plate) // a roof of overlapping shells
        d.ball({x - 14 + plate * 7.5, y - 8 + std::abs(plate - 1.6) * 2.2, 9.0 + plate}, {8.4, 8.6, 8},
               {SHELL, 0.02 + plate * 0.04, 0.3}, -0.3 + plate * 0.2);
    for (double glow : {-9.0, -3.0, 3.0})
        d.ball({x + glow, y + 8.5, 16}, {2.2, 1.5, 1}, {SLIME, 0.2, 0, true});
    if (p.awake) d.ball({x + 13.5, y - 1.5, 20}, {2.4, 2, 1}, {DANGER, -0.08, 0, true});
    leg(0, -13, 18, 0.04), leg(2, 12, 18, 0.04);
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("driller", 120, 112);
    sheet.animation("walk", 12, 8).draw([](Drawing& d, double t) {
        driller(d, {.walk = t, .kneel = 0.06 * std::cos(t * TURN * 2), .reach = -0.4});
    });
    // The driller's body reaches the ground in frame 6.
    sheet.animation("settle", 12, 10, Once).draw([](Drawing& d, double t) {
        // It rises slightly, drops at frame 6 to about 1.07, and swings out to exactly 1 at the
        // end. Driller::frameShown shakes the screen at frame 6, so the two must agree.
        double frame = t * 11,
               down = frame < 6 ? -0.15 * frame / 6 : 1 + 0.15 * std::cos((frame - 6) * 1.5) * (1 - t);
        driller(d, {.stride = 0, .kneel = down, .reach = -0.4});
    });
    // `spin` and `reach` end at the values with which "idle" begins, 1 and -1.3, so the pictures
    // join without a jump.
    sheet.animation("attack_prepare", 8, 10, Once).draw([](Drawing& d, double t) {
        driller(d, {.stride = 0, .kneel = 1, .reach = -0.4 - t * 0.9, .spin = t * t});
    });
    sheet.animation("idle", 8, 10, Once).draw([](Drawing& d, double t) {
        driller(d,
                {.stride = 0, .kneel = 1, .reach = -1.3, .spin = 1 + t * 3, .shake = std::sin(t * 40) * 0.7});
    });
    // The drill meets the hull in frame 9.
    sheet.animation("attack_in", 12, 12, Once).draw([](Drawing& d, double t) {
        // The drill draws back from -1.3 towards -1.6, then leaps to 0.6 at frame 9, the frame for
        // which Driller::frameShown plays the impact.
        double frame = t * 11, in = frame < 9 ? -1.3 - 0.3 * frame / 9 : 0.6;
        driller(d, {.stride = 0,
                    .kneel = 1,
                    .reach = in,
                    .spin = 4 + t * 8,
                    .shake = frame < 9 ? std::sin(t * 50) : 0});
    });
    // Each term completes whole cycles while t runs from 0 to 1, so the loop closes. `spin` may
    // restart at 0 because "attack_in" ends at 12, also a whole number.
    sheet.animation("attack", 6, 18).draw([](Drawing& d, double t) {
        driller(d, {.stride = 0,
                    .kneel = 1 + 0.05 * std::sin(t * TURN),
                    .reach = 0.7 + 0.15 * std::sin(t * TURN),
                    .spin = t * 2,
                    .shake = std::cos(t * TURN * 2) * 0.8});
    });
    // It sinks to its knees in the first quarter, and only then does the body fall, ever faster.
    // From a standing start `kneel` is 0.5 at t = 0.125. At t = 1 nothing is drawn, so the body
    // has vanished.
    auto die = [&](const char* name, double kneel) { // its legs give way
        sheet.animation(name, 14, 11, Once).draw([=](Drawing& d, double t) {
            if (t >= 1) return;
            double fall = std::max(0.0, t - 0.25) / 0.75;
            driller(d, {.stride = 0,
                        .kneel = kneel + (1 - kneel) * std::min(1.0, t * 4),
                        .shake = std::sin(t * 70) * (1 - t) * 1.5,
                        .fall = fall * fall * 1.3,
                        .awake = t < 0.2});
        });
    };
    // The second value is the kneel at which death begins; Driller::animateDeath picks the
    // standing one only in the WALK phase.
    die("die_walk", 0);
    die("die_attack", 1);
});
} // namespace
