// The breeder: a mound with three nests on its back. Its shell is folded at its sides, or closed over
// everything.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The middle of the 76 wide picture, and the line on which the breeder stands.
constexpr double X = 38, GROUND = 36;

// What differs between the frames. `high` stretches the whole mound, and 1 is its normal height.
struct Pose {
    double high = 1, breath = 0;
    double gape = 0; // how far the nests are open
    double shut = 0; // how far the shell is closed
    double glow = 1; // brightness of its eye
};

void breeder(Drawing& d, const Pose& p) {
    // Cuts off what lies below the ground, so the balls centred near that line look like domes
    // resting on it.
    d.bottom = GROUND;
    double top = 17 * p.high + p.breath;
    d.ball({X, GROUND - 1, 0}, {29, top, 14}, {HIDE, 0.02, 0.3});
    for (int skirt = -3; skirt <= 3; ++skirt)
        d.ball({X + skirt * 8.5, GROUND, 8}, {5.6, 5 + p.breath * 0.5, 4},
               {SLIME, skirt & 1 ? 0.02 : 0.1, 0.5});
    for (int nest = -1; nest <= 1; ++nest) {
        // The nests follow the curve of the back: at normal height the middle one sits at 36 - 17
        // = 19, the outer ones at 22.5.
        double y = GROUND - top + std::abs(nest) * 3.5 * p.high;
        d.ball({X + nest * 15.0, y, 6}, {6.5, 4.4 + p.gape * 2, 4}, {SHELL, 0.04, 0.3});
        d.ball({X + nest * 15.0, y - 1.6, 10}, {4.2, 2 + p.gape * 2, 1}, {RUBBER, -0.25});
    }
    if (p.shut > 0) { // the shell's plates, which slide up from both sides
        // The plates don't move; the upper limit of drawing does. Half shut with a top of 17, only
        // what is below 36 - 11 = 25 shows. Fully shut, the limit is 14, which is 5 above the
        // body.
        d.top = GROUND - (top + 5) * p.shut;
        for (double side : {-1.0, 1.0})
            for (int plate = 0; plate < 3; ++plate)
                d.ball({X + side * (22 - plate * 8.5), GROUND - 2.0 - plate * 1.2, 12.0 + plate},
                       {10.5, (13 + plate * 4) * p.high, 9}, {SHELL, side < 0 ? 0.12 : -0.04, 0.6},
                       side * 0.25);
        // Lifted before the eye is drawn, or a shell that is still low would cut it off.
        d.top = 0;
    }
    if (p.glow > 0) {
        double x = X + 21, y = GROUND - 8 * p.high;
        // The eye narrows to half its height when the shell is shut.
        d.ball({x, y, 24}, {3.6, (2 - p.shut) * 1.7, 1}, {BONE, 0.05, 0.3});
        d.ball({x + 1, y, 27}, {1.9, (2 - p.shut) * 0.9, 1}, {DANGER, 0, 0, true});
    }
    // Practically no limit, for whatever is drawn next.
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("breeder", 76, 44);
    // Painted as falling to the right; the game rotates it.
    sheet.animation("falling", 6, 16).draw([](Drawing& d, double t) {
        double y = 22, wave = std::sin(t * TURN);
        for (int string = -1; string <= 1; ++string)
            d.capsule({X - 8, y + string * 5.0, -2}, {X - 32, y + string * 8 + wave * (2 + string), -2}, 3.6,
                      0.7, {SLIME, 0.06, 0.5});
        d.ball({X + 6, y, 0}, {22, 12 + wave, 11}, {HIDE, 0.04, 0.3});
        d.ball({X + 14, y, 4}, {15, 10.5 + wave, 10}, {SHELL, 0.08, 0.5});
        d.ball({X + 24, y - 1, 16}, {3, 3.4, 1}, {DANGER, 0, 0, true});
    });
    sheet.animation("appear", 13, 13, Once).draw([](Drawing& d, double t) { // flat at first, then it rises
        // A damped swing: it starts at 0, overshoots to about 1.18 at t = 0.25 and settles near 1.
        // The mound thus rises from 0.3 to about 1.13 of its height before it comes to rest.
        double up = 1 - std::exp(-t * 5) * std::cos(t * 9);
        breeder(d, {.high = 0.3 + 0.7 * up, .shut = std::max(0.0, 0.9 - t * 1.4), .glow = t > 0.6 ? 1.0 : 0});
    });
    sheet.animation("idle", 8, 8).draw([](Drawing& d, double t) {
        breeder(d, {.breath = std::sin(t * TURN) * 0.9, .gape = 0.2});
    });
    sheet.animation("birth", 10, 12, Once).draw([](Drawing& d, double t) { // the ticks come out in frame 4
        // It presses down to 0.66 of its height by frame 3, then springs up to 1.3 with the nests
        // wide open in frame 4, when Breeder::frameShown lets the ticks out. Both ends match the
        // pose of "idle", so nothing jumps.
        constexpr double PRESS[10] = {0, -0.16, -0.28, -0.34, 0.3, 0.22, 0.1, 0.04, 0, 0},
                         OPEN[10] = {0.2, 0.3, 0.2, 0.1, 1.5, 1.3, 1, 0.7, 0.4, 0.2};
        int i = int(t * 9 + 0.5);
        breeder(d, {.high = 1 + PRESS[i], .gape = OPEN[i]});
    });
    // Ends at height 0.9 and fully shut, the pose in which "armor" begins and from which
    // "armor_down" starts. Change the three together.
    sheet.animation("armor_up", 7, 15, Once).draw([](Drawing& d, double t) {
        breeder(d, {.high = 1 - t * 0.1, .shut = t});
    });
    sheet.animation("armor", 8, 7).draw([](Drawing& d, double t) {
        breeder(d, {.high = 0.9, .breath = std::sin(t * TURN) * 0.4, .shut = 1, .glow = 1});
    });
    sheet.animation("armor_down", 7, 13, Once).draw([](Drawing& d, double t) {
        breeder(d, {.high = 0.9 + t * 0.1, .shut = 1 - t});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        breeder(d, {.high = 0.85 + std::sin(t * TURN) * 0.08, .gape = 1, .glow = t < 0.5 ? 1.0 : 0});
    });
    sheet.animation("die", 11, 13, Once).draw([](Drawing& d, double t) {
        // The last frame stays empty, so the body is gone when the animation stops.
        if (t < 1)
            breeder(d, {.high = (1 - t) * (1 + 0.3 * std::sin(t * 12)) + 0.05,
                        .gape = 1.4 - t,
                        .glow = t < 0.2 ? 1.0 : 0});
    });
});
} // namespace
