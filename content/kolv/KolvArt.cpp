// Parts that every kind of Kolv may have: an engine, a lantern, shards of its armour, and the marks of hits.
#include "art/Album.h"
#include <cmath>

namespace {
const Recipe RECIPE([](Album& album) {
    album.sheet("shard", 16, 16).animation("default", 8).draw([](Drawing& d, double t) {
        // Rounds to the nearest kind, so a `t` of 0.374 still gives kind 3, where cutting off
        // would give 2.
        int kind = int(t * 8 + 0.5);
        std::vector<Vec3> corners;
        for (int i = 0; i < 4 + kind % 2; ++i) {
            // The corners go round in equal steps, a quarter or a fifth of a turn, and grain
            // shifts each by 0.6 of a step times its value.
            double angle = (i + grain(kind, i, 1) * 0.6) * 6.283 / (4 + kind % 2),
                   far = 3.8 + grain(kind, i, 2) * 3.2;
            corners.push_back({8 + std::cos(angle) * far, 8 + std::sin(angle) * far * 0.8});
        }
        // Shards with four corners are DOME. Of those with five, kinds 1 and 5 are PLATE, 3 and 7
        // TRIM.
        Material stuff = kind % 4 == 3 ? TRIM : kind % 4 == 1 ? PLATE : DOME;
        d.slab(corners, 2, 1.5, {stuff, -0.1 + grain(kind, 9, 3) * 0.12, 0.3},
               {grain(kind, 7, 4) - 0.6, -0.3, 1});
    });
    // A mask for cracks: they are visible where it is opaque.
    album.picture("crack_mark", 64, 64, [](Drawing& d) {
        d.fill([](int x, int y) {
            double u = x + 0.5 - 32, v = y + 0.5 - 32, angle = std::atan2(v, u);
            double edge = 20 + noise(angle * 3 + 10, 1, 6) * 11;
            // Full cover up to 0.625 of `edge`, then it fades out until 1.25 of it: with an edge
            // of 24, opaque to 15 pixels from the middle and gone at 30.
            double cover = 1.25 - std::hypot(u, v) / edge;
            return cover <= 0 ? Pixel{} : pixel(TEXT, 7, int(std::min(1.0, cover * 1.6) * 255));
        });
    });
    // An engine: two nozzles side by side under one tank. The smoke is added in the game.
    album.sheet("prestige_engine", 144, 72).animation("default", 6, 16).draw([](Drawing& d, double t) {
        d.capsule({30, 14, 0}, {114, 14, 0}, 9, 9, {PLATE, 0, 0.4});
        for (double x : {50.0, 72.0, 94.0}) d.capsule({x, 5, 8}, {x, 23, 8}, 1.6, 1.6, {TRIM, 0, 0.4});
        for (double x : {12.0, 132.0}) {
            // One whole sine over the animation lets the flames loop without a jump, and `x` in
            // the phase keeps the two from flickering alike.
            double flicker = std::sin(t * 6.283 + x) * 3;
            d.capsule({x, 14, -4}, {x < 72 ? 30.0 : 114.0, 14, -4}, 3, 3, {PIPE, 0, 0.3});
            d.slab({{x - 5, 10}, {x + 5, 10}, {x + 10, 34}, {x - 10, 34}}, 6, 2.4, {STEEL, -0.04, 0.5},
                   {-0.2, 0, 1});
            d.capsule({x - 9, 34, 9}, {x + 9, 34, 9}, 2, 2, {TRIM, 0.02, 0.4});
            d.capsule({x, 38, 0}, {x, 60 + flicker, 0}, 7.5, 1, {FIRE, -0.14, 0, true});
            d.capsule({x, 38, 4}, {x, 50 + flicker * 0.6, 4}, 4.6, 0.8, {FIRE, 0.24, 0, true});
        }
    });
    album.picture("decoration/lunar_lamp", 16, 24, [](Drawing& d) {
        d.capsule({8, 0.5, 0}, {8, 4, 0}, 0.6, 0.6, {ROPE, 0.1});
        d.ball({8, 10, 0}, {6, 5.4, 4}, {DANGER, -0.1, 0.3});
        for (double rib : {-0.55, 0.0, 0.55})
            d.capsule({8 + rib * 9, 7, 5}, {8 + rib * 9, 13, 5}, 0.5, 0.5, {LAMP, 0.1, 0, true});
        // The caps sit 5.2 above and below the ball's middle, just within its half height of 5.4,
        // so they close both ends.
        for (double y : {4.8, 15.2}) d.capsule({5.6, y, 4}, {10.4, y, 4}, 0.9, 0.9, {TRIM, 0.06, 0.5});
        for (double x : {6.6, 8.0, 9.4}) d.capsule({x, 17, 0}, {x, 20.5, 0}, 0.5, 0.5, {TRIM, 0.1});
    });
});
} // namespace
