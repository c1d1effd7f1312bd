// A lump of stone with a glowing crack.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("rock", 28, 28);
    sheet.animation("flying", 8, 14).draw([](Drawing& d, double t) {
        // One whole turn per loop, so the spin repeats without a jump.
        double c = std::cos(t * TURN), s = std::sin(t * TURN);
        auto at = [&](double x, double y, double z) {
            return Vec3{14 + x * c - y * s, 14 + x * s + y * c, z};
        };
        d.ball(at(0, 0, 0), {7, 6, 6}, {ROCK, 0.06, 0.2}, t * TURN);
        d.ball(at(3, -2.4, 2), {4, 3.6, 4}, {ROCK, 0.14, 0.2}, t * TURN);
        d.ball(at(-3.4, 2, 2), {3.6, 3.4, 4}, {ROCK, -0.02, 0.2}, t * TURN);
        d.capsule(at(-4.5, -1.6, 9), at(0, 0.6, 9), 0.9, 1.3, {DANGER, 0.05, 0, true});
        d.capsule(at(0, 0.6, 9), at(4.2, 2.8, 9), 1.3, 0.7, {DANGER, 0.05, 0, true});
    });
    // reach is how far the chips fly outward, down how far they drop. The drop grows with t * t,
    // so it speeds up like a fall.
    auto burst = [&](const char* name, double reach, double down) {
        sheet.animation(name, 8, 16, Once).draw([=](Drawing& d, double t) {
            if (t >= 1) return;
            // A flash in the first two frames, shrinking from radius 7 to about 5.6.
            if (t < 0.2) d.ball({14, 14, 5}, {7 - t * 10, 7 - t * 10, 3}, {DANGER, 0.3, 0, true});
            for (int chip = 0; chip < 9; ++chip) {
                double a = chip * TURN / 9 + 0.3, r = 3 + t * reach;
                // Chips 0, 4 and 8 glow, the other six are stone. The radii stay above 0 up to t =
                // 1.
                d.ball({14 + std::cos(a) * r, 14 + std::sin(a) * r + t * t * down, 1},
                       {3 - t * 2.2, 2.6 - t * 2, 2}, {chip % 4 ? ROCK : DANGER, 0.08, 0.2}, a + t * 4);
            }
        });
    };
    // A hit throws chips evenly to all sides; a destroyed rock throws them less far and lets them
    // drop.
    burst("hit", 10, 0);
    burst("destroyed", 6, 7);
});
} // namespace
