// Rails with light, the orbs between them, and the sparks at the lower end while the rails grow.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// Draws one moment of the bulb. Both the pulse and the circling sparks depend on t times a full
// turn, so the picture at t = 1 equals that at t = 0 and the animation loops without a jump.
void orb(Drawing& d, double t, bool on) {
    double pulse = 0.5 + 0.5 * std::sin(t * TURN);
    d.ball({14, 14, 0}, {7.4, 7.4, 5}, {GLASS, on ? 0.06 : -0.1, 0.9});
    for (double end : {-1.0, 1.0})
        d.capsule({10.6, 14 + end * 7, 3}, {17.4, 14 + end * 7, 3}, 1.5, 1.5, {BRASS, 0.04, 0.5});
    if (on) {
        d.ball({14, 14, 6}, {3.6 + pulse, 3.6 + pulse, 2}, {LAMP, 0.1 + 0.15 * pulse, 0, true});
        for (int i = 0; i < 3; ++i) {
            double angle = (t + i / 3.0) * TURN;
            d.ball({14 + std::cos(angle) * 5.4, 14 + std::sin(angle) * 5.4, 7}, {0.8, 0.8, 1},
                   {ENERGY, 0.3, 0, true});
        }
    } else
        d.capsule({12.4, 15, 6}, {15.6, 13, 6}, 0.8, 0.8, {STEEL, 0, 0.4}); // its wire, without light
}

const Recipe RECIPE([](Album& album) {
    album.picture("rails", 30, 24, [](Drawing& d) {
        d.fill([](int x, int y) {
            // Distance from the nearer side. Only columns 0 to 3 and 26 to 29 are painted, which
            // leaves two rails with a clear gap between them.
            int edge = std::min(x, 29 - x);
            if (edge > 3) return Pixel{};
            bool isClasp = y % 24 < 3;
            if (isClasp) return pixel(BRASS, edge == 0 ? 1 : edge == 3 ? 2 : 5 - y % 3);
            return pixel(STEEL, edge == 0 || edge == 3 ? 1 : edge == 1 ? 5 : 3);
        });
    });
    album.picture("hum", 20, 48, [](Drawing& d) {
        d.fill([](int x, int y) {
            // The glow fades from the middle to the sides. The absolute sine repeats every 24
            // pixels, so two waves fit into the 48 rows and copies join without a seam. The shift
            // by near bends the crests, up to about 6 pixels lower in the middle.
            double near = 1 - std::abs(x - 9.5) / 10, wave = std::abs(std::sin((y - near * 6) * TURN / 48));
            int alpha = int(70 * near * wave);
            return alpha > 8 ? pixel(LAMP, 5 + int(wave * 2), alpha) : Pixel{};
        });
    });
    auto& bulbs = album.sheet("orb", 28, 28);
    bulbs.animation("on", 8, 10).draw([](Drawing& d, double t) { orb(d, t, true); });
    bulbs.animation("off", 1).draw([](Drawing& d, double t) { orb(d, t, false); });
    album.sheet("build", 40, 20).animation("default", 8, 16).draw([](Drawing& d, double t) {
        for (double side : {-1.0, 1.0})
            for (int i = 0; i < 4; ++i) {
                // The offset of 0.27 staggers the four sparks of a side. As far grows from 0 to 1,
                // a spark rises and its radius shrinks from 1.4 toward 0.4.
                double far = std::fmod(t + i * 0.27, 1.0), angle = 0.5 + 0.8 * i;
                Vec3 at{20 + side * (13 + std::cos(angle) * far * 5), 10 - std::sin(angle) * far * 8, 2};
                d.ball(at, {1.4 - far, 1.4 - far, 1}, {FIRE, 0.3 - far * 0.2, 0, true});
            }
    });
});
} // namespace
