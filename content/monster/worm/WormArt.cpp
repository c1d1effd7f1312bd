// The worm: a ringed neck that rises from a heap of earth, with a lump that moves up before it spits.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double X = 34, GROUND = 56;

struct Pose {
    double out = 1, heap = 1;    // how much of the worm, and of the heap of earth, is visible
    double sway = 0, bend = 0.3; // position of its head; 1 is far ahead
    double gulp = -1, gape = 0;  // gulp: position of the lump in its neck, 0 to 1; gape: how far it is open
    double stir = 0;
    bool awake = true;
};

void worm(Drawing& d, const Pose& p) {
    d.bottom = GROUND + 1;
    constexpr int RINGS = 11;
    auto ring = [&](double share) {
        double high = share * 44 - (1 - p.out) * 50;
        return Vec3{X - 4 + p.sway * share * 4 + p.bend * share * share * 14, GROUND - high, 0};
    };
    for (int i = 0; i < RINGS; ++i) {
        double share = i / double(RINGS),
               lump = p.gulp < 0 ? 0 : std::max(0.0, 1 - std::abs(share - p.gulp) * 4.5);
        double r = 8.4 - share * 2.2 + lump * 3.6;
        Vec3 at = ring(share);
        if (at.y > GROUND + 8) continue;
        d.ball({at.x, at.y, double(i)}, {r, 3.7 + lump, r},
               {i % 2 ? HIDE : SLIME, i % 2 ? 0.04 : -0.06 + lump * 0.2, 0.35},
               (p.bend * share + p.sway * 0.1) * 0.8);
    }
    Vec3 head = ring(1);
    if (head.y < GROUND + 6) {
        double turn = 0.2 + p.bend * 0.7;
        auto at = [&](double x, double y, double z) {
            return Vec3{head.x + x * std::cos(turn) - y * std::sin(turn),
                        head.y + x * std::sin(turn) + y * std::cos(turn), z};
        };
        d.ball(at(0, 0, 12), {7.6, 6.4, 6}, {HIDE, 0.08, 0.3}, turn);
        for (int lip = -1; lip <= 1; ++lip) // three jaws
            d.capsule(at(3, lip * (2.6 + p.gape), 14), at(9.5, lip * (2.2 + p.gape * 4), 14), 2.5, 0.9,
                      {SHELL, 0.08, 0.3});
        if (p.gape > 0.2) d.ball(at(6, 0, 17), {2.4, 2.6 * p.gape + 0.6, 1}, {DANGER, -0.2, 0, true});
        if (p.awake)
            for (double eye : {-1.5, 2.0}) d.ball(at(eye, -3.6, 19), {1.2, 1.2, 1}, {DANGER, -0.05, 0, true});
    }
    for (int lump = -4; lump <= 4; ++lump) { // the heap of earth in front of it
        double size = p.heap * (1 - std::abs(lump) * 0.13);
        if (size <= 0.05) continue;
        d.ball({X - 3 + lump * 4.6 * std::sqrt(p.heap),
                GROUND + 0.5 + std::sin(p.stir * TURN + lump * 1.7) * 0.6, 20.0 - std::abs(lump)},
               {5 * size, 7 * size, 4}, {EARTH, 0.02 + (lump & 1) * 0.07});
    }
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("worm", 72, 60);
    // The earth moves before the worm is visible.
    sheet.animation("appear", 12, 9, Once).draw([](Drawing& d, double t) {
        worm(d, {.out = -0.4, .heap = t * 0.75, .stir = t * 3});
    });
    sheet.animation("emerge", 12, 13, Once).draw([](Drawing& d, double t) {
        double up = t < 0.7 ? std::sin(t / 0.7 * TURN / 4) * 1.06 : 1 + std::sin((1 - t) * 6) * 0.05;
        worm(d, {.out = up,
                 .heap = 0.75 + 0.25 * t,
                 .bend = 0.3 - std::sin(t * TURN / 2) * 0.3,
                 .gape = t > 0.5 ? (1 - t) * 1.6 : 0,
                 .stir = t * 3});
    });
    sheet.animation("idle", 10, 8).draw([](Drawing& d, double t) {
        worm(d, {.sway = std::sin(t * TURN), .bend = 0.3 + std::cos(t * TURN) * 0.08, .gape = 0.15});
    });
    // A lump moves up through its neck, and is spat out in frame 7.
    sheet.animation("shoot", 13, 11, Once).draw([](Drawing& d, double t) {
        int frame = int(t * 12 + 0.5);
        if (frame < 7)
            return worm(d, {.out = 1 - frame * 0.012,
                            .bend = 0.3 - frame * 0.13,
                            .gulp = frame / 7.0,
                            .gape = frame == 6 ? 0.6 : 0});
        double after = (frame - 7) / 5.0;
        worm(d, {.bend = 1.15 - after * 0.85, .gape = 1.2 * (1 - after)});
    });
    sheet.animation("burrow", 13, 13, Once).draw([](Drawing& d, double t) {
        worm(d, {.out = 1 - t * t * 1.4, .heap = 1 - t * 0.25, .bend = 0.3 * (1 - t), .stir = t * 3});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        worm(d, {.out = 0.93, .sway = std::sin(t * TURN) * 1.6, .bend = -0.2, .gape = 0.9, .awake = t < 0.5});
    });
    sheet.animation("die", 15, 12, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        double drop = std::min(1.0, t * 1.8);
        worm(d, {.out = 1 - t * t * 1.5,
                 .heap = 1 - std::max(0.0, t - 0.5) * 2,
                 .sway = std::sin(t * 30) * (1 - t) * 2,
                 .bend = 0.3 + drop * 1.2,
                 .gape = 0.8,
                 .stir = t,
                 .awake = t < 0.2});
    });
});
} // namespace
