// The phaser: a pale, thin figure with a long blade at the end of one arm. It appears out of a slit, and
// disappears into one.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double X = 34, GROUND = 65;

struct Pose {
    double open = 1;           // 0: only a slit is visible, 1: the whole figure
    double lean = 0, sway = 0; // both in pixels at its head; lean: to the front
    double raise = 0;          // the blade: 0 lowered in front, 1 raised behind, -1 in the hull
    double sink = 0;
    bool awake = true;
};

void slit(Drawing& d, double high, double wide) {
    if (high > 1)
        d.capsule({X, GROUND - 20 - high, 30}, {X, GROUND - 20 + high, 30}, wide, wide * 0.6,
                  {PORTAL, 0.3, 0, true});
}

void phaser(Drawing& d, const Pose& p) {
    double w = p.open;
    auto at = [&](double x, double y, double z) {
        return Vec3{X + (x + p.lean * y / 40 + p.sway * y / 40) * w, GROUND - y + p.sink, z};
    };
    auto limb = [&](Vec3 from, Vec3 to, double thick, double thin, Ink ink) {
        d.capsule(from, to, std::max(0.6, thick * w), std::max(0.5, thin * w), ink);
    };
    d.bottom = GROUND;
    limb(at(-2, 18, -3), at(-4, 9, -3), 1.8, 1.3, {BONE, -0.16}),
        limb(at(-4, 9, -3), at(-2.5, 0, -3), 1.3, 0.7, {BONE, -0.16});
    limb(at(1, 18, 1), at(3.4, 9, 1), 1.9, 1.4, {BONE, -0.04}),
        limb(at(3.4, 9, 1), at(2, 0, 1), 1.4, 0.7, {BONE, -0.04});
    limb(at(0, 17, 0), at(1, 30, 0), 2.8, 4, {BONE, 0.04, 0.3});
    for (int rib = 0; rib < 3; ++rib)
        limb(at(-1, 21 + rib * 3.4, 6), at(3.4, 20 + rib * 3.4, 6), 0.7, 0.6, {HIDE, 0.02});
    limb(at(0.6, 33, 1), at(1.6, 39, 1), 2.4, 3.4, {BONE, 0.1, 0.3}); // a hood without a face
    limb(at(-1.4, 37, 0), at(-5, 43, 0), 2, 0.6, {BONE, 0.02, 0.3});
    if (p.awake) limb(at(2.4, 38.4, 8), at(4.6, 37.6, 8), 0.9, 0.9, {DANGER, 0.05, 0, true});
    limb(at(-2, 30, -5), at(-6, 22, -5), 1.3, 0.8, {BONE, -0.14});
    // The arm: shoulder, elbow and blade.
    double angle = p.raise >= 0 ? 0.9 - p.raise * 3.1 : 0.9 + p.raise * 0.95;
    Vec3 shoulder = at(1.5, 30, 10);
    double reach = p.raise < 0 ? 9 : 6;
    Vec3 hand{shoulder.x + std::cos(angle) * reach * w, shoulder.y + std::sin(angle) * reach, 11};
    limb(shoulder, hand, 1.9, 1.6, {BONE, 0.08, 0.2});
    double cut = angle + (p.raise > 0 ? 0.35 : -0.12), c = std::cos(cut), s = std::sin(cut);
    auto blade = [&](double along, double aside) {
        return Vec3{hand.x + (along * c - aside * s) * w, hand.y + along * s + aside * c, 12};
    };
    if (w > 0.35)
        d.slab({blade(-3, -1.4), blade(9, -3), blade(18, -1.6), blade(25, 3.4), blade(15, 2.6), blade(5, 2.2),
                blade(-3, 1.6)},
               13, 1, {STEEL, 0.28, 0.7}, {0.3, -0.6, 1});
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("phaser", 84, 72);
    sheet.animation("idle", 6, 9).draw([](Drawing& d, double t) {
        phaser(d, {.sway = std::sin(t * TURN) * 1.4, .raise = 0.1 + 0.06 * std::cos(t * TURN)});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        phaser(d, {.open = 0.9 + shake * 0.1, .lean = -7 + shake * 2, .raise = 0.3, .awake = t < 0.5});
    });
    // In frame 0 only the slit is visible, out of which the phaser then appears.
    sheet.animation("appear", 7, 14, Once).draw([](Drawing& d, double t) {
        slit(d, 20 * (1 - t * t), 1.5 - t * 0.6);
        if (t > 0) phaser(d, {.open = std::min(1.0, 0.15 + t), .raise = 0.1, .awake = t > 0.5});
    });
    auto close = [](Drawing& d, double t, double raise) {
        if (t >= 1) return;
        if (t < 0.6) phaser(d, {.open = 1 - t * 1.6, .raise = raise, .awake = false});
        slit(d, 21 * (1 - t), 1.4 * (1 - t * 0.5));
    };
    sheet.animation("disappear", 6, 15, Once).draw([=](Drawing& d, double t) { close(d, t, 0.1); });
    // The phaser draws its blade back, and holds it there for a moment, trembling.
    sheet.animation("attack_windup", 10, 12, Once).draw([](Drawing& d, double t) {
        double up = std::min(1.0, t * 1.7);
        phaser(d, {.lean = -6 * up, .sway = t > 0.6 ? std::sin(t * 40) * 0.8 : 0, .raise = up});
    });
    sheet.animation("attack", 5, 13, Once).draw([](Drawing& d, double t) {
        phaser(d, {.lean = t == 0 ? 2 : 9 - t * 2, .raise = t == 0 ? 0.4 : -1});
    });
    sheet.animation("attack_disappear", 14, 15, Once).draw([=](Drawing& d, double t) {
        if (t < 0.5) return phaser(d, {.lean = 7 - t * 10, .raise = -1 + t * 2});
        close(d, t * 2 - 1, 0.05);
    });
    // The phaser falls and gets thinner, and strips of light slide apart.
    sheet.animation("die", 11, 13, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        phaser(
            d,
            {.open = 1 - t * 0.5, .lean = -t * 26, .raise = 0.2 - t, .sink = t * t * 40, .awake = t < 0.15});
        for (int strip = 0; strip < 5; ++strip) {
            double y = GROUND - 6 - strip * 8, out = t * (10 + strip * 3) * (strip % 2 ? 1 : -1);
            d.capsule({X + out - 5 * (1 - t), y, 25}, {X + out + 5 * (1 - t), y, 25}, 1.3 * (1 - t), 0.3,
                      {PORTAL, 0.25, 0, true});
        }
    });
});
} // namespace
