// The stingray: a flat kite with a whip for a tail. It folds up in flight, and spreads its sail before it
// spits.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The body's origin on the 50 by 40 sheet. Turning and scaling happen around this point, so a pose
// can turn without leaving its place.
constexpr double X = 27, Y = 20;

// The animations below name only the fields that differ from this folded, level flight. Designated
// initializers must follow the order in which the fields are declared here.
struct Pose {
    double spread = 0.35; // how far its sail is open, 0 to 1
    double beat = 0, whip = 0, gape = 0, turn = 0, fall = 0, size = 1;
    bool awake = true;
};

void stingray(Drawing& d, const Pose& p) {
    double c = std::cos(p.turn) * p.size, s = std::sin(p.turn) * p.size;
    // Turns and scales a point of the body around its origin, then moves it onto the sheet. `fall`
    // is added after the turn, so a tumbling body still drops straight down.
    auto at = [&](double x, double y, double z) {
        return Vec3{X + x * c - y * s, Y + p.fall + x * s + y * c, z};
    };
    // The y of the two wing tips. Folded at 0.35 they lie at -7.15 and 6.8, fully spread at -13
    // and 12. A positive beat pushes both outward by up to 3 pixels per unit.
    double far = -4 - 9 * p.spread - p.beat * 3, near = 4 + 8 * p.spread + p.beat * 3;
    for (int i = 0; i < 6; ++i) { // its tail, which is a whip
        // The sway is 0 at j = 0, so the tail stays fixed to the body, and it grows towards the
        // tip. Each piece ends at bend(i + 1), where the next one begins.
        auto bend = [&](int j) { return std::sin(p.whip * TURN - j * 0.9) * j * 0.8; };
        d.capsule(at(-9 - i * 2.6, 1 + bend(i), -6), at(-11.6 - i * 2.6, 1 + bend(i + 1), -6), 1.7 - i * 0.22,
                  1.5 - i * 0.22, {HIDE, -0.05});
    }
    d.slab({at(16, 1, 0), at(2, far * 0.75, 0), at(-7, far, 0), at(-6, -1, 0), at(-10, 1, 0)}, -4, 1.2,
           {SHELL, -0.12, 0.2}, {0, -0.7, 1});
    d.slab({at(17, 1, 0), at(-10, 0, 0), at(-6, 3, 0), at(-8, near, 0), at(3, near * 0.7, 0)}, 2, 1.2,
           {SHELL, 0.14, 0.4}, {0, 0.5, 1});
    // Radii don't pass through at(), so size and turn have to be given to the balls separately.
    d.ball(at(3, 0.6, 3), {10 * p.size, 3.6 * p.size, 4}, {HIDE, 0.08, 0.3}, p.turn);
    d.ball(at(7, 3, 6), {4.5 * p.size, (1.6 + p.gape * 2) * p.size, 2}, {SLIME, 0.14, 0.6}, p.turn);
    if (p.awake) d.ball(at(10, -0.6, 9), {2 * p.size, 1.8 * p.size, 1}, {DANGER, 0, 0, true});
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("stingray", 50, 40);
    auto smooth = [](double t) { return t * t * (3 - 2 * t); };
    sheet.animation("fly", 6, 11).draw([](Drawing& d, double t) {
        stingray(d, {.beat = std::sin(t * TURN) * 0.6, .whip = t});
    });
    sheet.animation("idle", 8, 12).draw([](Drawing& d, double t) {
        stingray(d, {.spread = 1, .beat = std::sin(t * TURN) * 0.8, .whip = t, .turn = -0.12});
    });
    // Leads from the spread of "fly", 0.35, to that of "idle", 1.
    sheet.animation("grow", 9, 12, Once).draw([=](Drawing& d, double t) {
        stingray(
            d, {.spread = 0.35 + 0.65 * smooth(t), .whip = t * 2, .turn = -0.4 * std::sin(t * 3) - 0.12 * t});
    });
    // Starts with the spread and turn of "idle" and ends with those of "fly", so neither change
    // jumps.
    sheet.animation("shrink", 7, 13, Once).draw([=](Drawing& d, double t) {
        stingray(d, {.spread = 1 - 0.65 * smooth(t), .whip = t * 2, .turn = -0.12 * (1 - t)});
    });
    for (int kind = 1; kind <= 3; ++kind) // the shot is fired in frame 3
        sheet.animation("shoot" + std::to_string(kind), 8, 11, Once).draw([=](Drawing& d, double t) {
            // One entry for each of the eight frames. The mouth fills until frame 2. In frame 3
            // the kick changes its sign: kind 1 turns from -0.34 to 0.16.
            constexpr double FILLED[8] = {0.3, 0.8, 1.3, 0.4, 0, 0, 0, 0},
                             KICK[8] = {0.1, 0.2, 0.28, -0.35, -0.25, -0.1, -0.05, 0};
            // Rounds t back to a frame number. Without the 0.5, a t just below 3/7 would pick
            // entry 2 and show the shot a frame late.
            int i = int(t * 7 + 0.5);
            stingray(d, {.spread = 1,
                         .beat = i == 3 ? -1.3 : std::sin(t * TURN + kind),
                         .whip = t + kind * 0.3,
                         .gape = FILLED[i],
                         .turn = -0.12 - KICK[i] * (0.6 + kind * 0.2)});
        });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        stingray(d, {.spread = 0.8,
                     .beat = shake,
                     .whip = t,
                     .gape = 1,
                     .turn = 0.3 + shake * 0.16,
                     .awake = t < 0.5});
    });
    // The last frame, at t = 1, stays empty, so nothing of the body is left when the animation
    // stops.
    sheet.animation("die", 9, 13, Once).draw([](Drawing& d, double t) {
        if (t < 1)
            stingray(d, {.spread = 1 - t,
                         .whip = t * 3,
                         .turn = t * 5,
                         .fall = t * t * 10,
                         .size = 1 - t * t * 0.8,
                         .awake = t < 0.2});
    });
});
} // namespace
