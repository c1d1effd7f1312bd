// Three drill bits below a lattice, and a handlebar with two arms, which rides on the lattice.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// A drill bit: a cone whose thread climbs as it turns.
void bit(Drawing& d, Vec3 root, Vec3 way, double length, double thick, double turn) {
    // About one ball for each pixel of length, plus one: 13 pixels give 14 balls. A length below 1
    // would make the division below 0 / 0.
    int rings = int(length);
    for (int ring = 0; ring <= rings; ++ring) {
        // The radius shrinks to 15 percent at the tip: from 5 to 0.75 pixels.
        double share = double(ring) / rings, wide = thick * (1 - 0.85 * share);
        // Three bright bands lie along the bit, each taking 0.4 of its period. Adding 1 to `turn`
        // gives the same picture again, so the animation can loop; `turn` mustn't be negative, as
        // fmod() would then return negative values, which all count as thread.
        bool thread = std::fmod(share * 3 + turn, 1) < 0.4;
        // Each ball is flat along the axis of the bit. Only ways along x or y are provided for.
        Vec3 radius = way.x != 0 ? Vec3{1, wide, wide} : Vec3{wide, 1, wide};
        d.ball(root + way * (length * share), radius, {STEEL, thread ? 0.26 : -0.06, 0.6});
    }
}

void head(Drawing& d, double t) { // 26 x 36 pixels, with the tip at the bottom
    d.slab({{5, 0}, {21, 0}, {23, 8}, {3, 8}}, 2, 1, {PLATE, 0.04, 0.5});
    d.capsule({4, 9, 5}, {22, 9, 5}, 2.2, 2.2, {BRASS, 0.04, 0.6});
    for (double side : {-1.0, 1.0}) {
        d.capsule({13 + side * 7, 9, 2}, {13 + side * 6, 15, 2}, 2.6, 2.6, {PLATE, -0.02, 0.5});
        // The left bit runs through the same pattern backwards, so the outer bits turn against
        // each other. At t = 0 it gets 1, which looks the same as 0.
        bit(d, {13 + side * 6, 16, 3}, {0, 1, 0}, 13, 4.2, side > 0 ? t : 1 - t);
    }
    d.capsule({13, 9, 6}, {13, 17, 6}, 3.4, 3.4, {BRASS, 0.06, 0.6});
    bit(d, {13, 19, 8}, {0, 1, 0}, 15, 5, t);
    d.ball({13, 5, 8}, {1.8, 1.8, 1}, {LAMP, 0.1 + 0.16 * std::sin(t * TURN), 0, true});
}

const Recipe RECIPE([](Album& album) {
    album.sheet("head", 26, 36).animation("drill", 8, 16).draw(head);
    album.sheet("side", 16, 14).animation("drill", 8, 16).draw([](Drawing& d, double t) {
        d.capsule({13, 3, 3}, {13, 11, 3}, 1.8, 1.8, {BRASS, 0.04, 0.6});
        bit(d, {11, 7, 2}, {-1, 0, 0}, 10, 5, t);
    });
    // The lattice. Its upper and lower edges match, so that it can be repeated.
    album.picture("lattice", 16, 24, [](Drawing& d) {
        d.outlined = false;
        for (double y : {0.0, 24.0}) d.capsule({3, y, 1}, {13, y, 1}, 1, 1, {STEEL, 0.04, 0.4});
        // The two diagonals swap sides over the height, so each one ends where the other begins in
        // the next copy below.
        d.capsule({3, 0, 0}, {13, 24, 0}, 0.8, 0.8, {STEEL, -0.16, 0.3});
        d.capsule({13, 0, 0}, {3, 24, 0}, 0.8, 0.8, {STEEL, -0.1, 0.3});
        // The rails run 4 pixels past both edges, which keeps their round ends out of the picture
        // and leaves no notch at the seam.
        for (double x : {2.0, 14.0}) d.capsule({x, -4, 3}, {x, 28, 3}, 1.5, 1.5, {PLATE, 0.04, 0.5});
        d.capsule({8, -4, 2}, {8, 28, 2}, 1, 1, {BRASS, -0.02, 0.6});
    });
    album.picture("arm", 8, 5, [](Drawing& d) {
        d.fill([](int x, int y) {
            // A darker column comes every 4 pixels; as the picture is 8 wide, the pattern
            // continues across its edge when it is repeated.
            return pixel(STEEL, y == 0 || y == 4 ? 1 : y == 1 ? 6 : x % 4 == 0 ? 3 : 4);
        });
    });
    album.picture("handle", 24, 18, [](Drawing& d) {
        d.slab({{6, 4}, {18, 4}, {18, 14}, {6, 14}}, 2, 1.2, {BRASS, 0.04, 0.5});
        d.ring({12, 9, 6}, {9, 7}, 1.3, {RUBBER, 0.14, 0.5});
        d.capsule({8, 9, 8}, {16, 9, 8}, 1.3, 1.3, {STEEL, 0.14, 0.6});
    });
    album.picture("lamp", 4, 4, [](Drawing& d) {
        d.fill([](int x, int y) {
            // Just the four corner pixels meet both conditions; they are transparent and make the
            // lamp look round.
            return pixel(LAMP, x == 1 && y == 1 ? 7 : 5, (x % 3 == 0 && y % 3 == 0) ? 0 : 255);
        });
    });
});
} // namespace
