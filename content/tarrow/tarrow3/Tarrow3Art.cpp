// The jumper: slight, on its toes, a scarf that never rests, a blade on each arm and the hook on its back.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

void jumper(Drawing& d, Material cloth, double t) {
    double dip = std::sin(t * TURN) * 0.6, y = 18 + dip;
    // Feet stay where they are, the knees give.
    for (double side : {-1.0, 1.0}) {
        Vec3 knee{16 + side * 4.2, y + 7, 1}, foot{16 + side * 3.0, 29.2, 1};
        d.capsule({16 + side * 1.6, y + 3.6, 1}, knee, 1.5, 1.3, {RUBBER, 0.2});
        d.capsule(knee, foot, 1.2, 1.0, {RUBBER, 0.25});
        d.capsule(foot, foot + Vec3{1.6, 0.2, 1}, 1.0, 0.8, {cloth, 0.1});
    }
    d.capsule({16.4, y + 4, 2}, {16, y - 0.5, 2}, 2.0, 2.9, {cloth, -0.02, 0.2});
    // The scarf waves behind, each piece later than the one before.
    Vec3 last{14, y - 2, 0};
    for (int i = 1; i <= 5; ++i) {
        Vec3 next{14 - i * 2.2, y - 2 + std::sin(t * TURN - i * 0.9) * (0.4 + i * 0.42) + i * 0.3, 0};
        d.capsule(last, next, 1.5 - i * 0.12, 1.4 - i * 0.14, {FIRE, -0.05});
        last = next;
    }
    // Blades: long, thin, out from the elbows.
    double arms = std::sin(t * TURN - 1.4) * 0.6;
    for (double side : {-1.0, 1.0}) {
        Vec3 hand{16 + side * 6.4, y + 2 + arms * side, 5};
        d.capsule({16 + side * 2.6, y - 0.4, 4}, hand, 1.2, 1.1, {cloth, 0.02});
        d.capsule(hand, hand + Vec3{side * 5.2, -6.4 - arms, 1}, 1.15, 0.45, {STEEL, 0.22, 0.6});
    }
    // A small head with a peak, the hook rising behind it.
    d.capsule({12.6, y, -3}, {11.2, y - 9.6, -3}, 0.9, 0.9, {ROPE, 0.1});
    d.ring({13.6, y - 10, -2}, {2.9, 2.9}, 1, {STEEL, 0.15, 0.5}, 3.0, 7.0);
    d.ball({16.6, y - 5.4, 5}, {3.9, 3.7, 4}, {cloth, 0.06, 0.25});
    d.capsule({15, y - 8, 4}, {12.6, y - 9.6, 3}, 1.6, 0.5, {cloth, 0.02});
    d.ball({17.8, y - 5, 9}, {3.0, 1.8, 1}, {RUBBER, -0.3});
    int eye = int(std::lround(y - 5.5));
    for (int x : {16, 19}) d.dot(x, eye, LAMP, 7);
}

const Recipe RECIPE([](Album& album) {
    for (int colour = 0; colour < 4; ++colour)
        album.sheet("spriteframes-skin0-color" + std::to_string(colour), 32, 32)
            .animation("default", 12, 12)
            .draw([=](Drawing& d, double t) { jumper(d, PLAYER[colour], t); });
});
} // namespace
