// Icons of the second Kolv's upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// A sword, drawn from its hilt to its tip.
void sword(Drawing& d, Vec3 hilt, Vec3 tip, double half, double bright = 0.06) {
    // The side vector is the direction turned a quarter in the picture plane. Hilt and tip must
    // differ, or there is no direction to take.
    Vec3 way = (tip - hilt).unit(), side{-way.y, way.x, 0};
    // The blade is two halves that meet along the middle line. One is 0.07 brighter and the other
    // 0.07 darker, and their normals lean apart, which makes the ridge. The shoulders lie 2.2
    // half-widths behind the tip: 4.84 for a half-width of 2.2.
    for (double cheek : {-1.0, 1.0})
        d.slab({hilt, tip, tip - way * (half * 2.2) + side * (half * cheek), hilt + side * (half * cheek)}, 3,
               0.7, {STEEL, bright + cheek * 0.07, 0.7}, {side.x * cheek * 0.6, side.y * cheek * 0.6, 1});
    // The guard reaches 2 beyond the blade on both sides, so it widens along with the blade.
    d.capsule(hilt - side * (half + 2), hilt + side * (half + 2), 1.1, 1.1, {BRASS, 0.06, 0.5});
    // The grip extends 3.6 behind the hilt point, so a caller has to leave room there. For
    // diagonal() it ends near (3.95, 18.05).
    d.capsule(hilt, hilt - way * 3.6, 1.2, 1.2, {CLOTH, 0.04});
}
void diagonal(Drawing& d, double half, double bright = 0.06) {
    sword(d, {6.5, 15.5, 2}, {18.5, 3.5, 2}, half, bright);
}

// The tail is an offset from the head, not a point, and it points against the flight.
void shot(Drawing& d, Vec3 at, Vec3 tail) {
    d.capsule(at, at + tail, 1.9, 0.5, {DANGER, 0, 0, true});
    d.ball(at + Vec3{0, 0, 2}, {2, 2, 1}, {DANGER, 0.25, 0, true});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "sword", ROOT, [](Drawing& d) {
        sword(d, {11, 25, 4}, {30, 6, 4}, 4);
        // The angles are radians. This arc sweeps over the top from about (2, 13) to (25, 14), as
        // the trace of a swing.
        d.ring({13, 23, 0}, {15, 15}, 0.9, {FIRE, 0.2, 0, true}, 3.9, 5.6);
    });
    icon(album, "swordblade", SMALL, [](Drawing& d) { diagonal(d, 2.2); });
    // Steps count from 1, so the half-widths are 4 and 5, against 2.2 for the plain blade.
    steps(album, "swordwide", 2, [](Drawing& d, int step) { diagonal(d, 3 + step); });
    steps(album, "swordneedle", 2, [](Drawing& d, int step) {
        // The 17.0 and 4.0 keep the sums double, because an int variable inside braces would be a
        // narrowing conversion and not compile.
        sword(d, {5, 16, 2}, {17.0 + step, 4.0 - step, 2}, 1.5);
        for (int i = 0; i < step + 1; ++i) d.dot(19 - i * 2, 9 + i * 2, LAMP, 7);
    });
    steps(album, "swordmove", 2, [](Drawing& d, int step) {
        d.ring({11, 19, 0}, {9, 12}, 0.9, {STEEL, 0.1, 0.4}, TURN / 2, TURN);
        sword(d, {15, 9, 4}, {19, 3, 4}, 1.8);
        for (int i = 0; i < 2 + step; ++i) d.dot(5 + i * 2, 10 - i * 2, LAMP, 7);
        // The arrow points almost straight down, since y grows downwards. Only the second step has
        // it.
        if (step == 2) arrow(d, {3, 17, 4}, {-0.2, 0.98, 0}, LAMP);
    });
    // Each step adds a pair of barbs 3 lower than the last. The third pair ends at y 13.4, just
    // above the hilt at 14.
    steps(album, "swordstab", 3, [](Drawing& d, int step) {
        sword(d, {11, 14, 2}, {11, 1, 2}, 2);
        for (double side : {-1.0, 1.0})
            for (int barb = 0; barb < step; ++barb)
                d.capsule({11 + side * 1.8, 4.0 + barb * 3, 4}, {11 + side * 5, 7.4 + barb * 3, 4}, 1, 0.5,
                          {STEEL, 0.14, 0.6});
    });
    // One picture for the upgrade and for its hits, which the statistics list.
    for (auto name : {"swordelectric", "swordelectrified"})
        icon(album, name, SMALL, [](Drawing& d) {
            diagonal(d, 2.2);
            bolt(d, {8, 1, 8}, 0.9), bolt(d, {19, 8, 8}, 0.9);
        });
    icon(album, "swordaimline", SMALL, [](Drawing& d) {
        sword(d, {4.5, 17.5, 2}, {11, 11, 2}, 1.8);
        for (int i = 0; i < 4; ++i) d.dot(13 + i * 2, 8 - i * 2, BEACON, 7);
        d.ring({18, 4, 0}, {2.6, 2.6}, 0.7, {BEACON, 0.2, 0, true});
    });
    for (auto name : {"swordjavelin", "swordstabshoot"})
        icon(album, name, SMALL, [](Drawing& d) {
            diagonal(d, 2);
            // Both streaks run parallel to the blade, one from (2, 10) to (6, 6), the other from
            // (10, 18) to (14, 14).
            for (double off : {-4.0, 4.0})
                glow(d, {6 + off, 14 + off, 0}, {10 + off, 10 + off, 0}, 0.7, FIRE);
        });
    icon(album, "swordstabfast1", SMALL, [](Drawing& d) {
        sword(d, {11, 15, 2}, {11, 1, 2}, 2.4);
        for (double side : {-1.0, 1.0}) glow(d, {11 + side * 6, 12, 0}, {11 + side * 6, 6, 0}, 0.7, LAMP);
    });
    icon(album, "swordreflection1", SMALL, [](Drawing& d) {
        // The arc covers 0.28 of a turn, from just left of the top to the rightmost point at (15,
        // 17). The shot's tail points back towards it, so the shot reads as already thrown back.
        d.ring({7, 17, 2}, {8, 10}, 1.4, {BRASS, 0.06, 0.5}, TURN * 0.72, TURN);
        shot(d, {16, 5, 4}, {-4, 4, 0});
    });
    icon(album, "swordexplosivereflection", SMALL, [](Drawing& d) {
        d.ring({7, 17, 2}, {8, 10}, 1.4, {BRASS, 0.06, 0.5}, TURN * 0.72, TURN);
        for (int ray = 0; ray < 8; ++ray)
            glow(d, {15.5, 6, 0},
                 {15.5 + 4.6 * std::cos(ray * TURN / 8), 6 + 4.6 * std::sin(ray * TURN / 8), 0}, 0.9, FIRE);
        d.ball({15.5, 6, 4}, {2.4, 2.4, 2}, {LAMP, 0.2, 0, true});
    });
    steps(album, "swordbomb", 2, [](Drawing& d, int step) {
        sword(d, {6, 16, 2}, {14, 8, 2}, 2);
        d.ball({15.5, 6.5, 6}, {3.0 + step * 0.7, 3.0 + step * 0.7, 3}, {BLAST, 0.02, 0.6});
        glow(d, {18, 3, 8}, {19.4, 1.6, 8}, 0.8, FIRE, 0.25);
    });
    steps(album, "swordreflect", 3, [](Drawing& d, int step) {
        // Only the width grows, to 6.4, 7.8 and 9.2. The height stays at 8.
        d.ring({11, 21, 2}, {5.0 + step * 1.4, 8}, 1.4, {BRASS, 0.06, 0.5}, TURN / 2, TURN);
        sword(d, {11, 18, 4}, {11, 9, 4}, 1.6);
        // At step 1 the tail points up and right, so the shot is still coming in. From step 2 on
        // it points down and left, so the shot is leaving.
        shot(d, {17, 6, 4}, step == 1 ? Vec3{3, -4, 0} : Vec3{-3, 3, 0});
        if (step == 3) d.ring({17, 6, 0}, {4.4, 4.4}, 0.8, {FIRE, 0.2, 0, true});
    });
    kolvIcon(album, "kolv2", [](Drawing& d) {
        // The ball is centred on this limit, so just its upper half remains as a roof. The planks
        // reach down to y 31 and need the limit lifted first.
        d.bottom = 17;
        d.ball({18, 17, 2}, {15, 10, 8}, {PLATE, 0, 0.4});
        d.bottom = 1e9;
        // Six planks, 4.4 wide and 5 apart, alternate in depth and material. Their normals turn
        // from -0.625 to 0.625, which makes the flat wall look round.
        for (int i = 0; i < 6; ++i)
            d.slab({{3.4 + i * 5, 17}, {7.8 + i * 5, 17}, {7.8 + i * 5, 31}, {3.4 + i * 5, 31}}, i % 2, 1,
                   {i % 2 ? STEEL : DOME, 0, 0.3}, {(i - 2.5) * 0.25, -0.1, 1});
        d.capsule({3, 17, 8}, {33, 17, 8}, 1.4, 1.4, {TRIM, 0.04, 0.4});
        for (int i = 0; i < 4; ++i)
            glow(d, {13.5 + i * 3.0, 11, 12}, {13.5 + i * 3.0, 14, 12}, 0.9, FIRE, 0.2);
        d.capsule({18, 31, 10}, {18, 24.5, 10}, 3.8, 3.8, {RUBBER, -0.2});
        sword(d, {25, 9, 4}, {32, 1, 4}, 1.8);
    });
});
} // namespace
