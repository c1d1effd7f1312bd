// Icons of the third Kolv's upgrades.
#include "content/icons/Icons.h"
#include <algorithm>
#include <cmath>

namespace {
// Builds the icons from a few shared shapes: grenade, burst, round, gun and dial. Each shape is
// placed by a point and sized by its arguments, so one function serves several icons at different
// scales. The recipe at the end combines them, and z decides which part covers which. In the
// stepped icons the step number changes sizes or adds parts.
void grenade(Drawing& d, Vec3 at, double size, double turn = -0.8) {
    double c = std::cos(turn), s = std::sin(turn);
    // Turns a point of the grenade's own frame, x towards the nose and y across, into the picture.
    // With the default turn of -0.8 the nose points to the upper right, with 0.78 to the lower
    // right.
    auto along = [&](double x, double y) { return at + Vec3{x * c - y * s, x * s + y * c, 0} * size; };
    d.capsule(along(-0.8, 0), along(0.7, 0), size * 0.72, size, {BLAST, 0, 0.5});
    d.capsule(along(0.1, -0.95), along(0.1, 0.95), size * 0.2, size * 0.2, {TRIM, 0.12, 0.4});
    for (double side : {-1.0, 1.0})
        d.capsule(along(-1.1, 0), along(-1.9, side), size * 0.26, size * 0.18, {STEEL, 0.06, 0.4});
}

void burst(Drawing& d, Vec3 at, double reach, int rays) {
    for (int i = 0; i < rays; ++i) {
        // The half step keeps rays off the horizontal: 8 rays start at 22.5 degrees, not at 0.
        double angle = (i + 0.5) * TURN / rays;
        d.capsule(at, at + Vec3{std::cos(angle) * reach, std::sin(angle) * reach, 0}, reach * 0.3, 0.5,
                  {FIRE, -0.06, 0, true});
    }
    d.ball(at + Vec3{0, 0, 3}, {reach * 0.42, reach * 0.42, 1}, {FIRE, 0.28, 0, true});
}

void round(Drawing& d, Vec3 foot, double length, double wide) {
    // `foot` is the lowest point and the round grows upwards. With foot 17 and length 12 the case
    // ends at y 10.4 and the tip at 5.
    d.capsule(foot, foot - Vec3{0, length * 0.55, 0}, wide, wide, {BRASS, 0.06, 0.5});
    d.capsule(foot - Vec3{0, length * 0.62, -1}, foot - Vec3{0, length, -1}, wide * 0.9, 0.4,
              {FIRE, 0.06, 0.5});
}

void gun(Drawing& d, double x, double y, double length) {
    d.capsule({x, y, 0}, {x, y - length, 0}, 1.6, 1.6, {STEEL, 0.04, 0.5});
    d.slab({{x - 3.6, y - 2}, {x + 3.6, y - 2}, {x + 3, y + 5}, {x - 3, y + 5}}, 4, 1.4, {PLATE, 0, 0.4},
           {-0.2, -0.2, 1});
}

void dial(Drawing& d, Vec3 foot, double spread) { // the range over which the turret turns
    // -TURN / 4 points straight up, so the arc opens evenly to both sides. Spread is 1.15 at step
    // 1 and 1.5 at step 2, just under a quarter turn each way.
    d.ring(foot, {9, 9}, 0.9, {BEACON, 0.18, 0, true}, -TURN / 4 - spread, -TURN / 4 + spread);
    // The barrel leans right by 55% of the spread, which keeps it within the arc at either step.
    d.capsule(foot, foot + Vec3{std::sin(spread * 0.55) * 8, -std::cos(spread * 0.55) * 8, 4}, 1.9, 2.2,
              {STEEL, 0.04, 0.5});
    d.ball(foot + Vec3{0, 0, 6}, {4, 3.6, 3}, {PLATE, 0, 0.4});
}

const Recipe RECIPE([](Album& album) {
    steps(album, "artillerygrenade", 2,
          [](Drawing& d, int step) { grenade(d, {11.5, 9, 4}, 4 + step * 0.9); });
    steps(album, "artillerygun", 3, [](Drawing& d, int step) {
        // Step 1 shows two rounds and leaves here; the comma makes both calls part of the return.
        if (step == 1) return round(d, {7, 17, 0}, 12, 2.2), round(d, {15, 17, 0}, 12, 2.2);
        for (double x : {6.5, 15.5}) gun(d, x, 12, step == 2 ? 8 : 10);
        // The flames start at y 2, which is where a barrel of length 10 from y 12 ends. Change
        // them together.
        if (step == 3)
            for (double x : {6.5, 15.5}) glow(d, {x, 2, 6}, {x, 1, 6}, 1.8, FIRE, 0.2);
    });
    icon(album, "artillerymachinegun1", SMALL, [](Drawing& d) { // stands for both guns in the statistics
        for (int i = 0; i < 3; ++i) round(d, {5.5 + i * 5.5, 19 - i * 2.5, i * 3.0}, 10, 1.9);
    });
    steps(album, "artillerymove", 2, [](Drawing& d, int step) {
        dial(d, {11, 14, 0}, 0.8 + step * 0.35);
        if (step == 2)
            for (int dash = 0; dash < 3; ++dash) d.dot(17 + dash, 5 - dash * 2, BEACON, 7);
    });
    icon(album, "artilleryreload", SMALL, [](Drawing& d) {
        // The arc leaves a gap on the right. Its start, at about (18.7, 14.3), is where the arrow
        // sits, pointing down, so the ring reads as clockwise.
        d.ring({11, 11, 0}, {8.4, 8.4}, 1.1, {LAMP, 0.16, 0, true}, 0.4, 5.4);
        arrow(d, {18.4, 14, 2}, {0.2, 0.98, 0}, LAMP);
        grenade(d, {11, 11, 5}, 3);
    });
    icon(album, "artillerydirect", SMALL, [](Drawing& d) {
        burst(d, {15.5, 15.5, 0}, 6, 8);
        grenade(d, {8.6, 8.6, 6}, 3.4, 0.78);
        d.capsule({11.5, 11.5, 10}, {14.8, 14.8, 10}, 2.2, 0.4, {STEEL, 0.14, 0.6});
    });
    icon(album, "artillerysplash", SMALL, [](Drawing& d) {
        d.ring({11, 16, -4}, {10, 4.4}, 0.9, {LAMP, 0.1, 0, true});
        burst(d, {11, 13, 0}, 10, 11);
    });
    icon(album, "artilleryvolley", SMALL, [](Drawing& d) {
        for (int i = 0; i < 3; ++i) grenade(d, {5.6 + i * 5.6, 16.4 - i * 5.6, i * 4.0}, 2.5);
    });
    icon(album, "artillerystun", SMALL, [](Drawing& d) {
        // From half a turn to a full turn is the upper half, since y grows downwards; 0.25 is cut
        // off at both ends.
        for (double far : {5.0, 8.0, 10.6})
            d.ring({11, 18, 0}, {far, far * 1.2}, 0.8, {ENERGY, 0.2, 0, true}, TURN / 2 + 0.25, TURN - 0.25);
        d.capsule({11, 18, 4}, {11, 12, 4}, 3.4, 2.6, {STEEL, 0.02, 0.5});
    });
    icon(album, "artilleryhoming", SMALL, [](Drawing& d) {
        // The trail joins missile and target: it starts at (8, 7), by the missile, and ends near
        // (16, 15.8), in the target ring.
        d.ring({8, 15, -2}, {8, 8}, 0.8, {SMOKE, 0.2}, -TURN / 4, 0.1);
        d.capsule({6, 6.5, 2}, {11.5, 6.5, 2}, 2.4, 2.4, {PLATE, 0.14, 0.5});
        d.capsule({11.5, 6.5, 3}, {16.5, 6.5, 3}, 2.4, 0.5, {DANGER, 0, 0.5});
        for (double side : {-1.0, 1.0})
            d.capsule({6, 6.5, 1}, {3.4, 6.5 + side * 3.6, 1}, 1.2, 0.7, {DANGER, -0.08});
        d.ring({16, 16, 0}, {3.6, 3.6}, 0.9, {BEACON, 0.2, 0, true});
        // Almost no length, so the glow becomes a dot in the middle of the target.
        glow(d, {16, 16, 2}, {16.1, 16, 2}, 1, BEACON, 0.25);
    });
    kolvIcon(album, "kolv3", [](Drawing& d) {
        for (int i = 0; i < 7; ++i) {
            // The seven staves lean outwards from the middle one: the foot moves by the whole
            // bulge, from -2.1 to 2.1, the top by a fifth of it. The slab's last argument tilts
            // with `i` too, so the wall looks round.
            double x = 5 + i * 4.4, bulge = (i - 3) * 0.7;
            d.slab({{x + bulge * 0.2, 13}, {x + 4 + bulge * 0.2, 13}, {x + 4 + bulge, 30}, {x + bulge, 30}},
                   i % 2 * 0.8, 1.2, {i % 3 == 1 ? DOME : PLATE, -0.02, 0.3}, {(i - 3) * 0.3, -0.1, 1});
        }
        d.slab({{10, 7}, {26, 7}, {33, 14}, {3, 14}}, 4, 1.6, {DOME, 0, 0.4}, {0, -0.7, 1});
        for (double y : {17.5, 27.0}) d.capsule({3.4, y, 8}, {32.6, y, 8}, 1.3, 1.3, {BRASS, 0.04, 0.5});
        d.capsule({18, 6, 2}, {21, 1.6, 2}, 2.2, 2.4, {STEEL, 0.02, 0.5});
        d.capsule({18, 30, 10}, {18, 22.5, 10}, 3.6, 3.6, {RUBBER, -0.2});
        d.capsule({18, 30, 12}, {18, 25, 12}, 2.6, 2.6, {WATER, 0.06, 0, true});
    });
});
} // namespace
