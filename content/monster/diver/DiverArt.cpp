// The diver: a beak with wings. It hovers with spread wings, and folds them for the dive.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double MIDDLE = 27;
// Direction of the dive: to the lower right; the game rotates the picture from there.
constexpr double DIVE_ANGLE = 0.13 * TURN;

struct Pose {
    double turn = DIVE_ANGLE;    // direction of the beak
    double spread = 0, beat = 0; // spread: 0 is folded; beat: 1 is up, -1 down
    double in = 0, gape = 0;     // how deep the beak sticks in the hull; how far it is open
    double fade = 0;             // how far it has fallen to pieces
    bool awake = true;
};

void diver(Drawing& d, const Pose& p) {
    double c = std::cos(p.turn), s = std::sin(p.turn), k = 1 - p.fade;
    auto at = [&](double along, double aside, double z) {
        along += p.in;
        return Vec3{MIDDLE + along * c - aside * s, MIDDLE + along * s + aside * c, z};
    };
    for (double side : {1.0, -1.0}) {
        double z = side > 0 ? -6 : -3, shade = side > 0 ? -0.1 : 0.04, open = p.spread;
        double lift = -p.beat * 6 * open;
        Vec3 root = at(-3, side * 3, z), elbow = at(-8 + open * 3 + lift * 0.5, side * (5 + open * 8), z),
             tip = at(-20 + open * 10 + lift, side * (3 + open * 19), z);
        d.slab({root, elbow, tip, at(-16 + open * 5 + lift * 0.5, side * (2.5 + open * 8), z),
                at(-9, side * 2, z)},
               z, 0.8, {SHELL, 0.08 + shade, 0.2}, {0.2 * side, -0.4, 1});
        d.capsule(root, elbow, 1.8 * k, 1.3 * k, {HIDE, shade});
        d.capsule(elbow, tip, 1.3 * k, 0.5, {HIDE, shade});
    }
    d.ball(at(-5, 0, 0), {6.4 * k, 4.6 * k, 5}, {HIDE, 0.06, 0.25}, p.turn);
    d.capsule(at(1, 0.9 + p.gape, 3), at(17, 0.3 + p.gape * 2, 3), 2.8 * k, 0.4, {BONE, -0.08, 0.3});
    d.capsule(at(0, -0.9 - p.gape, 5), at(21, 0, 5), 3.7 * k, 0.5, {BONE, 0.12, 0.5});
    if (p.awake) d.ball(at(-1.6, -2.7, 10), {1.7, 1.5, 1}, {DANGER, 0, 0, true}, p.turn);
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("diver", 54, 54);
    sheet.animation("fly", 8, 12).draw([](Drawing& d, double t) {
        diver(
            d,
            {.turn = 1.15 + std::sin(t * TURN) * 0.05, .spread = 1, .beat = std::cos(t * TURN), .gape = 0.4});
    });
    sheet.animation("dive", 4, 16).draw([](Drawing& d, double t) {
        diver(d, {.spread = 0.08 + 0.05 * std::sin(t * TURN), .gape = 0});
    });
    sheet.animation("dive_in", 5, 16, Once).draw([](Drawing& d, double t) {
        diver(d,
              {.turn = DIVE_ANGLE + std::sin(t * 14) * 0.14 * (1 - t), .spread = 0.1 + t * 0.2, .in = 2 + t});
    });
    // The diver pulls for 1.2 s and then comes loose. The game moves the picture.
    sheet.animation("dive_out", 26, 10, Once).draw([](Drawing& d, double t) {
        double frame = t * 25, pull = frame < 12 ? std::abs(std::sin(frame * 0.8)) : 0.6;
        diver(d, {.turn = DIVE_ANGLE + std::sin(frame * 1.6) * (frame < 12 ? 0.09 : 0.04),
                  .spread = std::min(1.0, 0.35 + frame * 0.03),
                  .beat = std::sin(frame * 1.6),
                  .in = 3 - pull * 1.6,
                  .awake = int(frame) % 9 != 4});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        diver(d, {.turn = 0.9 + shake * 0.15,
                  .spread = 0.8,
                  .beat = 0.8 + shake * 0.2,
                  .gape = 2.4,
                  .awake = t < 0.5});
    });
    album.sheet("death_fly", 54, 54).animation("default", 11, 13, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        diver(d, {.turn = 1.15 + t * 5,
                  .spread = 1 - t * 0.6,
                  .beat = 1,
                  .in = t * t * 6,
                  .gape = 2.5 * (1 - t),
                  .fade = t * 0.9,
                  .awake = t < 0.2});
    });
    // The diver falls apart in mid-air.
    album.sheet("death_dive", 54, 54).animation("default", 10, 12, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        diver(d, {.turn = DIVE_ANGLE + t * 0.5, .spread = t, .beat = t, .fade = t * 0.95, .awake = false});
        for (int chip = 0; chip < 7; ++chip) {
            double angle = chip * TURN / 7 + 0.4, far = 4 + t * 18, size = 2.4 * (1 - t);
            d.ball({MIDDLE + std::cos(angle) * far, MIDDLE + std::sin(angle) * far, 12},
                   {size, size * 0.6, 1}, {chip % 2 ? SHELL : BONE, 0.15, 0.2}, angle + t * 5);
        }
    });
});
} // namespace
