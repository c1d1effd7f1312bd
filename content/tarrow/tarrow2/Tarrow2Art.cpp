// Shoots balls and pulls things in: a tall coat, one great open hand, and a ring
// behind the head around which the charges run.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

void puller(Drawing& d, Material coat, double t) {
    double bob = std::sin(t * TURN) * 0.6, sway = std::sin(t * TURN - 1) * 0.7, y = 20 + bob;
    // The coat: one long bell, narrow at the neck, its hem late in every sway.
    d.slab({{13.4, y - 3}, {18.6, y - 3}, {22 + sway, y + 10}, {10 + sway, y + 10}}, 2, 3, {coat, -0.02, 0.2},
           {-0.15, -0.1, 1});
    d.capsule({14 + sway, y + 11, 0}, {14.3 + sway, y + 12, 0}, 1.2, 1.2, {RUBBER, 0.15});
    d.capsule({18 + sway, y + 11, 0}, {17.7 + sway, y + 12, 0}, 1.2, 1.2, {RUBBER, 0.15});
    // The hand that throws and pulls, with its light.
    double hand = y + 2 + std::sin(t * TURN - 2) * 0.8;
    d.capsule({19.5, y - 0.5, 4}, {24, hand, 5}, 1.7, 1.6, {coat, -0.05});
    d.ball({25.6, hand, 6}, {2.9, 2.9, 2}, {STEEL, 0.05, 0.5});
    d.ball({26, hand, 9}, {1.5, 1.5, 1}, {ENERGY, 0.18, 0, true});
    d.capsule({12, y - 0.5, 3}, {9.4, y + 4, 4}, 1.5, 1.3, {coat, -0.1});
    // Head in the ring.
    d.ball({16, y - 7, 5}, {4.4, 4.7, 4}, {coat, 0.08, 0.25});
    d.ball({16.6, y - 6.4, 9}, {3.2, 2.4, 1}, {RUBBER, -0.3});
    d.ring({16, y - 7.5, -6}, {8.6, 8.6}, 1.25, {STEEL, 0.04, 0.4});
    for (int charge = 0; charge < 3; ++charge) { // a third of a turn, and the loop closes
        double angle = (charge + t) * TURN / 3;
        d.ball({16 + std::cos(angle) * 8.6, y - 7.5 + std::sin(angle) * 8.6, -3}, {1.6, 1.6, 1},
               {ENERGY, 0.18, 0, true});
    }
    int eye = int(std::lround(y - 6.0));
    for (int x : {15, 18}) d.dot(x, eye, LAMP, 7), d.dot(x, eye - 1, LAMP, 7);
}

const Recipe RECIPE([](Album& album) {
    for (int colour = 0; colour < 4; ++colour)
        album.sheet("spriteframes-skin0-color" + std::to_string(colour), 32, 36)
            .animation("default", 12, 10)
            .draw([=](Drawing& d, double t) { puller(d, PLAYER[colour], t); });
});
} // namespace
