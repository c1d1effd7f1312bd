// A brass periscope that comes down from the ceiling to a folding seat.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// `open` runs from 0, folded away, to 1, ready for use; `runs` lights the lens and the lamp, and
// `t` only drives the lens's pulse.
void spycam(Drawing& d, double open, bool runs, double t) {
    double eye = 9 + open * 9; // y of the eyepiece
    d.capsule({16, 2, 2}, {16, eye, 2}, 2.6, 2.6, {BRASS, 0, 0.5});
    d.capsule({16, eye, 4}, {24, eye, 4}, 2.4, 2.1, {BRASS, 0.06, 0.5});
    // While running, the brightness swings between 0.15 and 0.35, one full wave as `t` goes from 0
    // to 1, so the loop has no jump.
    d.ball({25.5, eye, 5}, {1.6, 2, 1.2}, {GLASS, runs ? 0.25 + 0.1 * std::sin(t * TURN) : -0.1, 0.9, runs});
    for (double side : {-1.0, 1.0})
        d.capsule({16, eye + 2, 6}, {16 + side * 4, eye + 3.5, 6}, 0.8, 0.8, {STEEL, 0.1, 0.5});
    d.capsule({38, 14, 0}, {38, 29, 0}, 1.2, 1.2, {STEEL, -0.1, 0.4});
    // Closed, `fold` is 7 and the seat's free end is at (35, 16), near the post; open, it is at
    // (28, 23), level with its hinge.
    double fold = (1 - open) * 7; // how far the seat is folded against its post
    d.capsule({37, 23, 2}, {28 + fold, 23 - fold, 2}, 1.7, 1.5, {CLOTH, -0.06});
    d.ball({7, 24, 2}, {4, 4, 3}, {PLATE, -0.1, 0.3});
    d.ball({7, 24, 6}, {2.4, 2.4, 1}, {ENERGY, runs ? 0.2 : -0.3, 0, runs});
    d.capsule({2, 2.5, 8}, {46, 2.5, 8}, 2, 2, {TRIM, -0.05, 0.4});
}

const Recipe RECIPE([](Album& album) {
    album.picture("background", 48, 32, [](Drawing& d) {
        d.slab({{1, 2}, {47, 2}, {47, 30}, {1, 30}}, -9, 1.6, {WALL, -0.34});
        for (double x : {8.0, 20.0, 32.0, 42.0}) d.capsule({x, 4, -8}, {x, 28, -8}, 0.7, 0.7, {PIPE, -0.3});
    });
    auto& sheet = album.sheet("spycam", 48, 32);
    sheet.animation("idle", 1).draw([](Drawing& d, double) { spycam(d, 0, false, 0); });
    // The lights come on only in the last part of the descent.
    sheet.animation("on", 9, 14, Once).draw([](Drawing& d, double t) { spycam(d, t, t > 0.8, 0); });
    sheet.animation("running", 8, 8).draw([](Drawing& d, double t) { spycam(d, 1, true, t); });
    // Plays the descent backwards with the lights already out, and ends in the "idle" pose.
    sheet.animation("off", 7, 14, Once).draw([](Drawing& d, double t) { spycam(d, 1 - t, false, 0); });
});
} // namespace
