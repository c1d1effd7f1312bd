// An armoured tick with a shovel for a head. When it has dug itself in, only a heap of earth is visible.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The tick stands in the middle of a picture 44 pixels wide, with 11 pixels left below the ground
// line.
constexpr double X = 22, GROUND = 33;

// Designated initializers below rely on this order of fields.
struct Pose {
    double run = 0, up = 0, crouch = 0;
    double dive = 0; // 0: it stands on the ground, 1: it is below
    double tilt = 0, swell = 0, glow = 0;
    bool awake = true;
};

// Five lumps, the middle one highest: at size 1 their half-heights are 2.4, 3.4, 4.4, 3.4 and 2.4.
// stir makes them bob by half a pixel, each at its own phase. The limit lies a pixel below the
// ground, so the heap covers the edge at which the tick disappears.
void heap(Drawing& d, double size, double stir) {
    d.bottom = GROUND + 1;
    for (int lump = -2; lump <= 2; ++lump)
        d.ball(
            {X + lump * 3.4 * size, GROUND + std::sin(stir * TURN + lump * 2) * 0.5, 12.0 - std::abs(lump)},
            {3.8 * size, (4.4 - std::abs(lump)) * size, 3}, {EARTH, 0.05 + (lump % 2) * 0.08});
    d.bottom = 1e9;
}

void bigtick(Drawing& d, const Pose& p) {
    // Standing, the middle is at y = 25. A dive of 1 moves it to 42, and as the body is less than
    // 6 pixels high above its middle, it is then wholly below the ground line at 33.
    double c = std::cos(p.tilt), s = std::sin(p.tilt), y = GROUND - 8 - p.up + p.crouch * 2.5 + p.dive * 17;
    d.bottom = p.up > 0 ? 1e9 : GROUND;
    auto at = [&](double dx, double dy, double z) {
        return Vec3{X + dx * c - dy * s, y + dx * s + dy * c, z};
    };
    // leg / 2 is the pair, from back to front, and leg % 2 the side. Pairs step a third of a cycle
    // apart and the two sides half a cycle, so leg 3 runs at 0.33 + 0.5 = 0.83.
    for (int leg = 0; leg < 6; ++leg) {
        double z = leg % 2 ? 8 : -8, swing = std::sin((p.run + leg / 2 * 0.33 + (leg % 2) * 0.5) * TURN),
               shade = z > 0 ? 0 : -0.2;
        double root = (leg / 2 - 1) * 3.6;
        // On the ground the toes ignore tilt and dive; in the air they hang 5 pixels below the
        // body.
        Vec3 knee = at(root * 1.5, -1.5, z),
             toe{X + root * 1.7 + swing * 2, p.up > 0 ? y + 5 : GROUND - 0.6, z};
        d.capsule(at(root, 2, z), knee, 1.3, 1.1, {HIDE, shade});
        // The toes stay at ground level, so from half a dive on, when the body's middle has passed
        // that level, they would stick out alone.
        if (p.dive < 0.5) d.capsule(knee, toe, 1.1, 0.7, {HIDE, shade});
    }
    double r = 7 + p.swell * 2;
    d.ball(at(-1, 0, 0), {r, r * 0.8, r}, {SLIME, 0.05 + p.glow * 0.35, 0.5, p.glow > 0.85}, p.tilt);
    // Above 0.85 the glow replaces the plates with one bright, swollen ball.
    if (p.glow <= 0.85)
        for (int plate = 0; plate < 3; ++plate) // plates that open as it swells
            d.ball(at(-4.6 + plate * 3.6, -2.2 - p.swell * 2.4, 4.0 + plate), {3.6, 4.2, 5},
                   {SHELL, 0.08 + plate * 0.04, 0.35}, p.tilt - 0.25);
    d.slab({at(5, -3.5, 0), at(9.5, -1.5, 0), at(11.5, 3.5, 0), at(8, 4.5, 0), at(4.5, 3, 0)}, 10, 1,
           {BONE, 0, 0.3}, {0.3, -0.3, 1});
    if (p.awake) d.ball(at(5, -1.5, 13), {1.2, 1.1, 1}, {DANGER, -0.05, 0, true});
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("bigtick", 44, 44);
    sheet.animation("walk", 8, 13).draw([](Drawing& d, double t) {
        bigtick(d, {.run = t, .tilt = std::sin(t * TURN * 2) * 0.05});
    });
    // The tick digs itself in head first, and leaves a heap of earth.
    auto dive = [](Drawing& d, double in, double stir) {
        // Squaring makes it sink slowly at first, while the tilt is complete at in = 0.5, where
        // the dive is only 0.25. So the shovel goes in before the body.
        bigtick(d, {.run = stir * 3, .dive = in * in, .tilt = std::min(1.0, in * 2) * 0.9});
        // Drawn after the tick and full-sized from in = 0.625, before the tick has gone.
        heap(d, std::min(1.0, in * 1.6), stir);
    };
    sheet.animation("burrow", 9, 14, Once).draw([=](Drawing& d, double t) { dive(d, t, t); });
    // Runs the dive backwards from the depth at which "burrow" ends, but the earth still stirs
    // forwards.
    sheet.animation("emerge", 8, 14, Once).draw([=](Drawing& d, double t) { dive(d, 1 - t, t); });
    sheet.animation("jump", 14, 10, Once).draw([](Drawing& d, double t) {
        // Time in seconds, as 14 frames at 10 per second start between 0 and 1.3. At 0.4 it leaves
        // the ground, and its tilt moves on from -0.7 rad toward nose down.
        double s = t * 1.3;
        if (s < 0.4)
            bigtick(d, {.crouch = std::sin(s / 0.4 * TURN / 2), .tilt = -0.35, .glow = 0.2});
        else
            bigtick(d, {.run = s * 2,
                        .up = 4,
                        .tilt = (s - 0.4) * 1.3 - 0.7,
                        .swell = (s - 0.4) * 0.3,
                        .glow = 0.4});
    });
    sheet.animation("explode", 8, 13, Once).draw([](Drawing& d, double t) {
        // Frame 0 is the swollen flash. Frames 1 to 7 give `out` from 0 to 1 in sixths, so the
        // last one is empty, and the bright ball is seen in frames 1 to 3.
        int frame = int(t * 7 + 0.5);
        if (frame == 0) return bigtick(d, {.swell = 1, .glow = 1});
        double out = (frame - 1) / 6.0;
        if (out >= 1) return;
        if (out < 0.35)
            d.ball({X, GROUND - 9, 0}, {15 - out * 20, 13 - out * 18, 5}, {SLIME, 0.5, 0.4, true});
        // Twelve chips fly out in a ring and shrink. At the last drawn step, out = 5/6, they are
        // still about 1 pixel in size, so no radius becomes negative. Every third chip is a piece
        // of shell.
        for (int chip = 0; chip < 12; ++chip) {
            double a = chip * TURN / 12 + 0.2, r = 7 + out * 12;
            d.ball({X + std::cos(a) * r, GROUND - 9 + std::sin(a) * r * 0.8, 1},
                   {3.2 - out * 2.6, 2.8 - out * 2.4, 2}, {chip % 3 ? SLIME : SHELL, 0.15, 0.5}, a);
        }
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        bigtick(d, {.run = t, .tilt = -0.2 + std::sin(t * TURN) * 0.15, .awake = t < 0.5});
    });
    sheet.animation("die", 9, 14, Once).draw([](Drawing& d, double t) {
        // An empty last frame; in the one before it the body has already sunk about 15 pixels.
        if (t >= 1) return;
        bigtick(d, {.run = 0.3,
                    .crouch = std::min(1.0, t * 3),
                    .dive = std::max(0.0, t - 0.35) * 1.4,
                    .tilt = -t * 0.4,
                    .awake = t < 0.2});
    });
});
} // namespace
