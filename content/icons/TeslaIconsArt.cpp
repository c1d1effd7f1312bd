// Icons of the fourth Kolv, its weapon and their upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Indexed by step - 1 in "teslacharge", so it needs an entry for each of that upgrade's four
// steps.
constexpr Material RINGS[] = {BRASS, STEEL, COBALT, LAMP}; // colours of the rings above the Kolv's roof

// Two triangles share the upright axis, the left one lighter, so the edge between them shows. The
// point above is longer than the one below: with a height of 13 around y 17 the crystal reaches
// from y 4 to 27.4.
void crystal(Drawing& d, Vec3 at, double high, double half) {
    for (double side : {-1.0, 1.0})
        d.slab({at - Vec3{0, high, 0}, at + Vec3{side * half, 0, 0}, at + Vec3{0, high * 0.8, 0}}, at.z, 0.8,
               {ENERGY, side < 0 ? 0.14 : -0.1, 0.6}, {side * 0.7, -0.2, 1});
}
// The height is 0.32 of the width, so a level circle appears seen at a slant.
void hoop(Drawing& d, Vec3 at, double wide, Material material, double thick = 1.1) {
    d.ring(at, {wide, wide * 0.32}, thick, {material, 0.08, 0.5});
}
// Four arcs of 0.9 radians are centred on the diagonals. That leaves gaps of about 0.67 above,
// below, left and right.
void mark(Drawing& d, Vec3 at, double far, Material material = ENERGY) {
    for (int i = 0; i < 4; ++i)
        d.ring(at, {far, far}, 0.8, {material, 0.25, 0, true}, (i + 0.5) * TURN / 4 - 0.45,
               (i + 0.5) * TURN / 4 + 0.45);
}
void orb(Drawing& d, Vec3 at, double size) {
    d.ball(at, {size, size, size}, {ENERGY, -0.1, 0.4});
    // The highlight covers the upper left and lies at the depth of the ball's front, so the ball
    // doesn't hide it.
    d.ring(at + Vec3{0, 0, size}, {size * 0.7, size * 0.7}, 0.6, {ENERGY, 0.3, 0, true}, 3.4, 5.2);
}

const Recipe RECIPE([](Album& album) {
    icon(album, "tesla", ROOT, [](Drawing& d) {
        hoop(d, {18, 24, 0}, 13, BRASS, 1.5);
        crystal(d, {18, 17, 4}, 13, 5.4);
        bolt(d, {6, 5, 8}, 1.5), bolt(d, {31, 5, 8}, 1.5);
    });
    // Step 1 shows one crystal in the middle. Step 2 moves it left to make room for a second, and
    // from step 3 on a smaller pair stands behind them at the sides.
    steps(album, "teslapower", 4, [](Drawing& d, int step) {
        if (step >= 3)
            for (double side : {-1.0, 1.0}) crystal(d, {11 + side * 6.4, 11.5, 1}, 4.0 + step * 0.6, 2);
        if (step >= 2) crystal(d, {14.5, 10.5, 2}, 6, 2.4);
        crystal(d, {step >= 2 ? 9.5 : 11, 10, 4}, 7.0 + step * 0.4, 3.2);
    });
    steps(album, "teslacharge", 4, [](Drawing& d, int step) {
        crystal(d, {11, 9, 2}, 6, 2.4);
        // The division drops the remainder: one hoop at step 1, two at steps 2 and 3, three at
        // step 4. Steps 2 and 3 still differ in colour and thickness.
        for (int i = 0; i <= step / 2; ++i)
            hoop(d, {11, 9.0 + i * 4, 5}, 8.5 - i * 0.8, RINGS[step - 1], 0.9 + step * 0.15);
    });
    steps(album, "teslamove", 2, [](Drawing& d, int step) {
        mark(d, {13.5, 9, 2}, 5.4);
        // Draws step + 1 streaks, with the second one shorter by 1.
        for (int i = 0; i <= step; ++i)
            glow(d, {1.5, 5.0 + i * 4, 0}, {5.5 - i % 2, 5.0 + i * 4, 0}, 0.7, LAMP);
    });
    icon(album, "teslaautoaim", SMALL, [](Drawing& d) {
        fiend(d, {11, 13, 0}, 4.6);
        mark(d, {11, 12, 8}, 8.6);
        bolt(d, {12, 0, 10}, 0.9);
    });
    steps(album, "teslaorb", 3, [](Drawing& d, int step) {
        // The largest orb has size 7.6, which puts its highlight at depth 9.6, still behind the
        // bolt at 12.
        orb(d, {11, 10, 2}, 4.6 + step);
        bolt(d, {11, 4, 12}, 0.8);
    });
    icon(album, "teslaorbs", SMALL, [](Drawing& d) { // stands for the orbs in the statistics
        orb(d, {11, 11, 2}, 7);
    });
    icon(album, "teslanurture", SMALL, [](Drawing& d) {
        orb(d, {9, 14, 2}, 6);
        bolt(d, {17, 0, 10}, 1);
        arrow(d, {17, 14, 10}, {1, 0, 0}, LAMP);
    });
    icon(album, "teslaquickshot", SMALL, [](Drawing& d) {
        bolt(d, {8, 1, 4}, 1.5);
        bolt(d, {17, 6, 4}, 0.8);
        d.ring({17, 12, 0}, {4, 4}, 0.6, {ENERGY, 0.2, 0, true});
    });
    steps(album, "teslaperfect", 3, [](Drawing& d, int step) {
        // The hoops close in on the crystal with each step, from 5.5 away from its middle to 3.5.
        for (double side : {-1.0, 1.0}) hoop(d, {11, 10 + side * (6.5 - step), 2}, 8, LAMP);
        crystal(d, {11, 10, 4}, 5.4, 2.4);
        for (int i = 0; i < step; ++i) d.dot(3 + i * 8, 2, LAMP, 7);
    });
    kolvIcon(album, "kolv4", [](Drawing& d) {
        for (double side : {-1.0, 1.0}) {
            // The rods' round ends reach x 12 and 24, exactly the edges of the body drawn below,
            // so no gap shows.
            for (int i = 0; i < 5; ++i)
                d.capsule({18 + side * 7.5, 16.0 + i * 3.4, 4}, {18 + side * 12.5, 16.0 + i * 3.4, 4}, 1.5,
                          1.5, {BRASS, i % 2 * 0.06, 0.6});
            // The halves of the roof stop 0.5 short of the axis, which leaves a slit 1 wide.
            d.slab({{18 + side * 0.5, 2}, {18 + side * 11, 12.5}, {18 + side * 0.5, 12.5}}, 2, 1,
                   {PLATE, 0.02, 0.5}, {side * 0.5, -0.3, 1});
        }
        d.slab({{12, 14}, {24, 14}, {24, 32}, {12, 32}}, 0, 1, {DOME, 0, 0.3});
        d.capsule({4, 13.4, 6}, {32, 13.4, 6}, 1.3, 1.3, {STEEL, 0.06, 0.5});
        d.capsule({18, 32, 8}, {18, 25, 8}, 3.2, 3.2, {RUBBER, -0.2});
        bolt(d, {5, 1, 9}, 1.1);
    });
});
} // namespace
