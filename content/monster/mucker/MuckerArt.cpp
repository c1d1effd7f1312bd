// The mucker: a hill of muck that walks on its knuckles, with fists as big as its head.
#include "art/Album.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The ground is 2 above the lower edge of the picture. X is left of the middle, 32, which leaves
// room for the fists: in "attack" they reach 19 ahead of it.
constexpr double GROUND = 46, X = 28;

struct Fist {
    double x, y; // pixels ahead of the body's middle, and above the ground
};
// Here y grows downward, while the y of a Fist grows upward from the ground.
struct Pose {
    Fist near{11, 0}, far{6, 0};
    double x = 0, y = 0, rear = 0; // position; rear: how far it has stood up, 0 to 1
    double jaw = 0, run = 0;       // jaw: how far it is open; run: phase of the dripping slime, 0 to 1
    bool awake = true;
};

void arm(Drawing& d, Vec3 shoulder, Fist fist, double z, double shade) {
    // A fist at height 0 has its middle 4.6 above the ground and a radius of 4.7, so it just
    // touches it. The elbow is halfway between shoulder and hand, moved a little back and up.
    Vec3 hand{X + fist.x, GROUND - 4.6 - fist.y, z}, elbow = (shoulder + hand) * 0.5 + Vec3{-3.5, -1.5, 0};
    // The whole arm gets one depth, so that it lies entirely behind the body (-14) or in front of
    // it (16).
    elbow.z = z;
    d.capsule({shoulder.x, shoulder.y, z}, elbow, 4.4, 3.4, {HIDE, shade});
    d.capsule(elbow, hand, 3.2, 3.6, {HIDE, shade});
    d.ball(hand, {5.2, 4.7, 4}, {SHELL, shade + 0.12, 0.3});
    for (int knuckle = 0; knuckle < 3; ++knuckle)
        d.ball(hand + Vec3{3.6, -2.4 + knuckle * 2.4, 2}, {1.5, 1.4, 2}, {SHELL, shade + 0.24, 0.4});
}

void mucker(Drawing& d, const Pose& p) {
    double x = X + p.x - p.rear * 3, y = GROUND - 17 + p.y - p.rear * 4;
    arm(d, {x + 3, y - 3, 0}, p.far, -14, -0.16);
    // The feet stay on the ground until the body is more than 7 lower than usual, and then sink
    // with it. In the death animations, y = 20.5 puts them 13.5 deeper.
    for (double side : {-1.0, 1.0})
        d.capsule({x - 2.5 + side * 4, y + 8, side * 5},
                  {x - 3 + side * 4.5, GROUND - 2 + std::max(0.0, p.y - 7), side * 5}, 3.6, 2.8,
                  {HIDE, side * 0.08 - 0.08});
    d.ball({x - 1, y, 0}, {12.5, 11, 9}, {HIDE, 0.02, 0.2}, -0.35 - p.rear * 0.5);
    // The muck on its back.
    d.ball({x - 1.5, y - 5.5, 2}, {10, 7.5, 8}, {SLIME, -0.02, 0.5}, -0.3 - p.rear * 0.4);
    for (int drip = 0; drip < 5; ++drip) {
        // Steps of 0.37 put the five drips at different stages. As run goes from 0 to 1, each
        // passes through one whole period, so a loop repeats without a jump.
        double down = std::fmod(p.run + drip * 0.37, 1.0), dx = x - 7.5 + drip * 3.8;
        double from = y - 2 - (drip % 3) * 1.4;
        d.capsule({dx, from, 9}, {dx, from + 3 + down * 5, 9}, 1.8, 1.2 - down * 0.5, {SLIME, 0.04, 0.4});
    }
    double hx = x + 9 - p.rear * 2, hy = y - 1 - p.rear * 4; // a small head between large shoulders
    d.ball({hx, hy, 8}, {5.4, 4.6, 5}, {HIDE, 0.1, 0.25});
    d.ball({hx + 1, hy + 3.4 + p.jaw, 10}, {5, 2.6, 4}, {HIDE, 0.02, 0.2});
    // The dark inside of the mouth shows only when the jaw is well open; in "walk" it is at 0.3,
    // and the mouth looks closed.
    if (p.jaw > 0.8)
        d.capsule({hx, hy + 2 + p.jaw * 0.4, 14}, {hx + 4.5, hy + 2 + p.jaw * 0.4, 14}, p.jaw * 0.5,
                  p.jaw * 0.5, {RUBBER, -0.3});
    for (double tusk : {-0.4, 3.8})
        d.capsule({hx + tusk, hy + 3.4 + p.jaw, 15}, {hx + tusk + 0.4, hy + 0.6 + p.jaw, 15}, 1, 0.4,
                  {BONE, 0.25});
    if (p.awake)
        for (double eye : {0.2, 3.4})
            d.ball({hx + eye, hy - 1.4, 14}, {1.2, 1.1, 1}, {DANGER, -0.12, 0, true});
    arm(d, {x + 1, y - 1, 0}, p.near, 16, 0.06);
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("mucker", 64, 48);
    sheet.animation("walk", 10, 9).draw([](Drawing& d, double t) {
        // For phase 0, the fist slides back on the ground from 15 to 1 while t goes from 0 to 0.5,
        // then swings forward through the air, 5 high at 0.75. The other fist is half a loop
        // behind, so one carries while the other swings.
        auto step = [&](double phase) {
            return Fist{8 + std::cos((t + phase) * TURN) * 7,
                        std::max(0.0, -std::sin((t + phase) * TURN)) * 5};
        };
        mucker(d, {.near = step(0),
                   .far = step(0.5),
                   .x = std::sin(t * TURN * 2) * 0.8,
                   .y = std::cos(t * TURN * 2) * 1.1,
                   .jaw = 0.3,
                   .run = t});
    });
    sheet.animation("start_attack", 7, 10, Once).draw([](Drawing& d, double t) {
        // Eases in and out. It ends with the near fist at 5, 17, rear 1 and jaw 2.5, the first key
        // of "attack", so that the two animations join.
        double up = t * t * (3 - 2 * t);
        mucker(d, {.near = {11 - up * 6, up * 17},
                   .far = {6 - up * 2, up * 18},
                   .rear = up,
                   .jaw = up * 2.5,
                   .run = t});
    });
    // The mucker's fists come down in frame 5.
    sheet.animation("attack", 10, 10).draw([](Drawing& d, double t) {
        // One row per frame: x and y of the near fist, rear, jaw.
        constexpr std::array<std::array<double, 4>, 10> KEYS{{{5, 17, 1, 2.5},
                                                              {2, 23, 1.15, 3},
                                                              {-1, 28, 1.25, 3.5},
                                                              {-2, 30, 1.3, 3.5},
                                                              {12, 25, 0.8, 3},
                                                              {19, 0, 0, 1},
                                                              {19, 0, -0.1, 0},
                                                              {18, 1, 0, 0},
                                                              {14, 6, 0.4, 1},
                                                              {9, 12, 0.8, 2}}};
        // This needs a t that stays below 1 in a loop: frame 9 gives 0.9 and row 9, while 1 would
        // read past the last row.
        const auto& key = KEYS[size_t(t * 10 + 0.5)];
        // x and y add to the shift that mucker() itself makes from rear. At rear 1.3 the body is
        // 4.8 back in all, at rear 0 it is 3 ahead; at rear 1 they add nothing, as at the end of
        // "start_attack".
        mucker(d, {.near = {key[0], key[1]},
                   .far = {key[0] - 2, key[1] + 1},
                   .x = (1 - key[2]) * 3,
                   .y = (1 - key[2]) * 1.5,
                   .rear = key[2],
                   .jaw = key[3],
                   .run = t});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        mucker(d, {.near = {6 + shake, 9},
                   .far = {1 - shake, 12},
                   .x = -2 + shake,
                   .rear = 0.5,
                   .jaw = 3,
                   .run = t,
                   .awake = t < 0.5});
    });
    // The mucker falls on its face and flows into the ground.
    auto die = [&](const char* name, double stands) {
        sheet.animation(name, 10, 12, Once).draw([=](Drawing& d, double t) {
            // The fall is over at half the time, and only then does the sinking start. It reaches
            // 27, enough to bring the whole body below the ground.
            double fall = std::min(1.0, t * 2), sink = std::max(0.0, t - 0.5) * 54,
                   rear = stands * (1 - fall) - fall * 0.3;
            d.bottom = GROUND;
            mucker(d, {.near = {11 + fall * 7, stands * 17 * (1 - fall * fall) - sink},
                       .far = {7 + fall * 5, stands * 18 * (1 - fall * fall) - sink},
                       .x = fall * 3,
                       .y = fall * fall * 7 + sink,
                       .rear = rear,
                       .jaw = 2,
                       .run = t,
                       .awake = t < 0.25});
        });
    };
    // Mucker::animateDeath() chooses between these two by whether the mucker walks, so each starts
    // in the matching pose: fists raised by 17 and 18, or on the ground.
    die("die", 1);
    die("die_walk", 0);
});
} // namespace
