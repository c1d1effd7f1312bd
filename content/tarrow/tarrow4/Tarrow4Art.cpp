// The climber: a low, broad back with four long arms that hold on to whatever is there.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

void climber(Drawing& d, Material hide, double t) {
    double breath = std::sin(t * TURN) * 0.5, x = 20, y = 16 + breath;
    for (double side : {-1.0, 1.0})
        for (int low = 0; low < 2; ++low) {
            // Hands rest on the ground and the wall, elbows follow the breath, no two alike.
            double phase = std::sin(t * TURN - low * 1.3 - (side > 0 ? 0.8 : 0)) * 0.5;
            Vec3 shoulder{x + side * 4.5, y + (low ? 3 : -1.5), 2};
            Vec3 elbow{x + side * (low ? 10.5 : 11), y + (low ? 3.2 : -6.5) + phase, low ? 4.0 : 1.0};
            Vec3 hand{x + side * (low ? 9.4 : 15), low ? 26.6 : 13.2, low ? 5.0 : 2.0};
            d.capsule(shoulder, elbow, 2.1, 1.6, {hide, low ? -0.02 : -0.1});
            d.capsule(elbow, hand, 1.5, 1.5, {low ? STEEL : hide, 0.05, 0.3});
            d.ball(hand, {2.4, 1.9, 2}, {BRASS, 0.06, 0.4});
        }
    d.ball({x, y + 1, 3}, {7.6, 6.4, 6}, {hide, 0.04, 0.25});
    d.ball({x, y - 4.6, 6}, {2.2, 1.5, 2}, {BRASS, 0.06, 0.4});
    d.ball({x, y - 5.8, 9}, {1.4, 1.2, 1}, {LAMP, 0.15, 0, true});
    d.ball({x, y + 2.2, 12}, {4.6, 2.6, 1}, {RUBBER, -0.3});
    int eye = int(std::lround(y + 1.7));
    for (int ex : {17, 22}) d.dot(ex, eye, LAMP, 7), d.dot(ex, eye - (t > 0.4 && t < 0.5 ? 0 : 1), LAMP, 7);
}

const Recipe RECIPE([](Album& album) {
    for (int colour = 0; colour < 4; ++colour)
        album.sheet("spriteframes-skin0-color" + std::to_string(colour), 40, 32)
            .animation("default", 12, 9)
            .draw([=](Drawing& d, double t) { climber(d, PLAYER[colour], t); });
});
} // namespace
