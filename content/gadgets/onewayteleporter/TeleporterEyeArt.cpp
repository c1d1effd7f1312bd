// A violet lens behind steel lids, half closed where it waits in the mine; and a flat one for the HUD.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

void lens(Drawing& d, double t) {
    // Runs from 0 to 1: 0.5 at `t` 0, 1 at 0.25 and 0 at 0.75, so the loop closes without a jump.
    double breath = 0.5 + 0.5 * std::sin(t * TURN);
    d.ball({12, 12, 0}, {9, 9, 5}, {PORTAL, -0.12 + breath * 0.1, 0.7, true});
    d.ball({12, 12, 6}, {3.2 + breath, 3.6 + breath, 2}, {PORTAL, 0.3, 0, true});
    // The limits cut two lids from the same ball. The gap between them runs from 8.5 to 16 at
    // breath 0 and from 7.3 to 16.8 at breath 1. Each limit is lifted again after use.
    d.bottom = 8.5 - breath * 1.2;
    d.ball({12, 12, 4}, {10, 10, 7}, {STEEL, 0.02, 0.5});
    d.bottom = 1e9, d.top = 16 + breath * 0.8;
    d.ball({12, 12, 4}, {10, 10, 7}, {STEEL, -0.06, 0.3});
    d.top = 0;
}

// The eye for the HUD. `open` runs from 0 to 1.
void flat(Drawing& d, double open, int glow) {
    d.fill([=](int px, int py) {
        double x = (px + 0.5 - d.width / 2.0) / (d.width / 2.0),
               y = (py + 0.5 - d.height / 2.0) / (d.height / 2.0);
        // The lid's edge is a parabola, 1.05 high in the middle and 0.05 at the sides, which gives
        // the almond shape. With `open` 0.5, the middle is clear up to 0.525.
        double lid = 1.05 - x * x, far = std::hypot(x * 1.35, y);
        if (std::abs(y) > lid) return Pixel{};
        if (std::abs(y) > lid * open) return pixel(PANEL, 3);
        return far < 0.3    ? pixel(PORTAL, 7)
               : far < 0.62 ? pixel(PORTAL, 3 + glow)
                            : pixel(BONE, 4 + glow / 2);
    });
}

// The cooldown opens the eye to 0.85, where `cooldown_finished` takes over and opens it to 1. The
// glow of a placed eye swings between 0 and 4.
const Recipe RECIPE([](Album& album) {
    album.sheet("eye", 24, 24).animation("default", 10, 8).draw(lens);
    album.sheet("hud", 16, 12)
        .animation("cooldown", 25, 1)
        .draw([](Drawing& d, double t) { flat(d, t * 0.85, 0); })
        .animation("cooldown_finished", 6, 14, Once)
        .draw([](Drawing& d, double t) { flat(d, 0.85 + t * 0.15, t < 1 ? 4 : 1); })
        .animation("ready_to_use", 1)
        .draw([](Drawing& d, double) { flat(d, 1, 1); })
        .animation("portal_placed", 8, 8)
        .draw([](Drawing& d, double t) { flat(d, 0.6, int(2.5 + 1.9 * std::sin(t * TURN))); });
});
} // namespace
