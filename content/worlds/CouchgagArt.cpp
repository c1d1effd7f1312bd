// A joke for the landing: a creature in an armchair sits just where the Kolv comes down.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
// Sines of `t * TURN` repeat when `t` grows by 1, so those movements join up at the ends of a
// loop. y grows downwards: `FLOOR - 22` is above the floor.
constexpr double TURN = 2 * std::numbers::pi, FLOOR = 33;

// The weathered armchair and its owner.
void chair(Drawing& d, double x) {
    d.slab({{x - 11, FLOOR - 22}, {x + 6, FLOOR - 23}, {x + 7, FLOOR - 3}, {x - 11, FLOOR - 3}}, -4, 3,
           {MOSS, -0.14});
    d.slab({{x - 10, FLOOR - 10}, {x + 12, FLOOR - 10}, {x + 12, FLOOR - 3}, {x - 10, FLOOR - 3}}, -2, 2,
           {MOSS, -0.02});
    for (double side : {-10.0, 11.0}) {
        d.capsule({x + side, FLOOR - 12, 9}, {x + side, FLOOR - 4, 9}, 2.6, 2.6, {MOSS, 0.04});
        d.capsule({x + side, FLOOR - 2, 6}, {x + side, FLOOR, 6}, 1.2, 1, {BARK, 0});
    }
}
// The pose of the beast in one picture. `breath` is added to the body's upright radius of 7, so
// the nap's range of -0.7 to 0.7 gives 6.3 to 7.7.
struct Mien {
    double up = 0; // direction of the look; 1: straight up
    bool awake = true;
    double breath = 0;
};
void beast(Drawing& d, Vec3 at, const Mien& mien) {
    for (double side : {-1.0, 1.0})
        d.capsule(at + Vec3{side * 3.5, -6, 0}, at + Vec3{side * 5.6, -10.5 - mien.up, 0}, 1.6, 0.6,
                  {BONE, 0.1, 0.4});
    d.ball(at, {7.4, 7 + mien.breath, 6}, {HIDE, 0.04, 0.25});
    d.ball(at + Vec3{0.6, 3.6, 4}, {4.6, 2.6, 3}, {HIDE, 0.12});
    // Looking up raises the eye a little and the pupil more. At `up` = 1 the pupil's offset from
    // the eye goes from (0.8, 0.3) to (0, -1.7).
    Vec3 eye = at + Vec3{1.4, -2 - mien.up * 1.4, 7};
    if (mien.awake) {
        d.ball(eye, {3.2, 3.2 + mien.up * 0.5, 1}, {BONE, 0.25});
        d.ball(eye + Vec3{0.8 - mien.up * 0.8, 0.3 - mien.up * 2, 2}, {1.3, 1.3, 1}, {RUBBER, -0.3});
    } else
        d.capsule(eye + Vec3{-2.4, 0.6, 0}, eye + Vec3{2.4, 0.6, 0}, 0.6, 0.6, {RUBBER, -0.3});
    for (double side : {-1.0, 1.0})
        d.capsule(at + Vec3{side * 3 + 2, 6, 5}, at + Vec3{side * 2.6 + 8, 8.4, 8}, 1.8, 1.5, {HIDE, 0});
}

// The owner drinks, and then notices something in the sky.
void tea(Drawing& d, double t) {
    // The factor 1.6 with the clamp holds the cup at the mouth from about t = 0.11 to 0.39, and
    // `sip` is 0 in the second half. The look rises from 0.55, is full at about 0.72 and drops at
    // 0.95, so it never overlaps the drinking.
    double sip = std::clamp(std::sin(t * TURN) * 1.6, 0.0, 1.0),
           up = std::clamp((t - 0.55) * 6, 0.0, 1.0) * (t < 0.95);
    chair(d, 22);
    beast(d, {22, FLOOR - 15, 2}, {up, true, std::sin(t * TURN * 2) * 0.3});
    Vec3 cup{34 - sip * 6, FLOOR - 13 - sip * 3, 14};
    // The arm ends at an offset from `cup`, so the hand follows it.
    d.capsule({26, FLOOR - 11, 10}, cup + Vec3{-1, 1.5, -1}, 1.5, 1.3, {HIDE, 0.08});
    d.slab({cup + Vec3{-2, -2, 0}, cup + Vec3{2.4, -2, 0}, cup + Vec3{1.6, 2, 0}, cup + Vec3{-1.4, 2, 0}}, 14,
           0.6, {GLASS, 0.1, 0.5});
    // Steam shows only while the cup is away from the face.
    if (sip < 0.3)
        d.capsule(cup + Vec3{0, -4, 0}, cup + Vec3{std::sin(t * TURN * 2) * 1.5, -8, 0}, 0.7, 0.4,
                  {SMOKE, 0.25, 0, true});
}
void nap(Drawing& d, double t) {
    double breath = std::sin(t * TURN);
    chair(d, 22);
    beast(d, {22, FLOOR - 14, 2}, {0, false, breath * 0.7});
    d.slab({{15, FLOOR - 10}, {32, FLOOR - 9}, {34, FLOOR - 3}, {14, FLOOR - 3}}, 14, 1.4, {PLAYER[2], 0.05});
    // Whole pixels: for `t` below 1 the stamp climbs from 0 to at most 8 pixels.
    int rise = int(t * 9);
    d.stamp(32, 14 - rise, TEXT, {"777", "..7", ".7.", "7..", "777"});
}
// The owner reads a newspaper; only the eyes move.
void paper(Drawing& d, double t) {
    double look = std::sin(t * TURN);
    chair(d, 22);
    beast(d, {22, FLOOR - 15, 2}, {0.15, true, 0});
    // `look` moves just one upper corner of the paper, by up to 0.4 pixels either way; the pose
    // above is constant.
    d.slab({{24, FLOOR - 17 + look * 0.4}, {37, FLOOR - 18}, {38, FLOOR - 6}, {25, FLOOR - 5}}, 14, 0.6,
           {BONE, 0.1});
    // Even lines have 9 dots, from x = 27 to 35, and odd ones 6, which gives a ragged right edge.
    for (int line = 0; line < 4; ++line)
        for (int x = 27; x < 36 - line % 2 * 3; ++x) d.dot(x, int(FLOOR) - 15 + line * 2, BARK, 3);
}

const Recipe RECIPE([](Album& album) {
    album.sheet("couchgag", 46, 36)
        .animation("tea", 24, 8)
        .draw(tea)
        .animation("nap", 14, 6)
        .draw(nap)
        .animation("paper", 10, 5)
        .draw(paper);
});
} // namespace
