// A flat, wet larva. When it has dug itself in, only its egg is visible, with a rim of earth around it.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double X = 19, GROUND = 15;

// `wave` counts turns of the crawling wave. Each segment lags the one behind it by an eighth of a
// turn, so segment 2 is a quarter turn late. Clamping the sine at 0 keeps a segment on the ground
// for half of each turn.
void larva(Drawing& d, double wave, double below) {
    d.bottom = GROUND;
    for (int i = 0; i < 7; ++i) {
        double arch = std::max(0.0, std::sin((wave - i / 8.0) * TURN)) * 2.4, x = X - 10 + i * 3.3;
        double r = 2.5 + std::sin((i + 1) / 8.0 * TURN / 2) * 1.7;
        d.ball({x, GROUND - r * 0.9 - arch + below * (5 + i * 1.2), double(i)}, {r * 1.15, r, r},
               {i % 2 ? SLIME : HIDE, 0.08 + i % 2 * 0.06, 0.6});
    }
    // At 0.4 its centre would lie 1.4 below GROUND, deeper than its radius of 1.
    if (below < 0.4) d.ball({X + 12.4, GROUND - 3.4 + below * 12, 12}, {1, 1, 1}, {DANGER, -0.05, 0, true});
    d.bottom = 1e9;
}
void rim(Drawing& d, double size, double stir) {
    d.bottom = GROUND + 1;
    // `lump & 1` is 1 for odd negative numbers too, where `lump % 2` would give -1.
    for (int lump = -3; lump <= 3; ++lump)
        d.ball({X + lump * 3.3, GROUND + 0.6 + std::sin(stir * TURN + lump) * 0.3, 20.0 + std::abs(lump)},
               {2.9, (1.4 + std::abs(lump) * 0.6) * size, 3}, {EARTH, 0.04 + (lump & 1) * 0.06});
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("burrower", 38, 20);
    sheet.animation("move", 8, 12).draw([](Drawing& d, double t) { larva(d, t, 0); });
    sheet.animation("burrow", 10, 14, Once).draw([](Drawing& d, double t) {
        // The rim grows to the full size with which "pupate" begins.
        larva(d, t * 3, t), rim(d, t, t * 2);
    });
    sheet.animation("pupate", 6, 6).draw([](Drawing& d, double t) { rim(d, 1, t); });
});
} // namespace
