// Icons of the fifth Kolv's upgrades.
#include "content/icons/Icons.h"

namespace {
// The foot is the height of the base, and the sign of lean picks the side the barrels tip to. For
// size 5, foot 27 and lean -0.6 they start at y 24.5 and end at y 14, shifted left by 4.8.
void gun(Drawing& d, double x, double foot, double size, double lean) {
    for (double side : {-0.5, 0.5})
        d.capsule({x + side * size, foot - size * 0.5, 2},
                  {x + side * size + lean * size * 1.6, foot - size * 2.6, 2}, size * 0.36, size * 0.32,
                  {STEEL, 0.06, 0.5});
    d.bottom = foot + 1;
    d.ball({x, foot, 5}, {size * 1.25, size * 1.15, size}, {DOME, 0.02, 0.5});
    // Without this reset, whatever the caller draws next would be cut off too, such as the bar at
    // y 29 under the guns of "turrets".
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    icon(album, "turrets", ROOT, [](Drawing& d) {
        gun(d, 11, 27, 5, -0.6), gun(d, 25, 27, 5, 0.6);
        d.capsule({3, 29, 8}, {33, 29, 8}, 1.8, 1.8, {TRIM, 0.04, 0.4});
    });
    icon(album, "turretsmachinegun", SMALL, [](Drawing& d) { // stands for the guns in the statistics
        gun(d, 8, 16, 3.6, 0.5);
        glow(d, {15, 4, 4}, {18, 1.6, 4}, 1, FIRE, 0.2);
    });
    steps(album, "turretsslot", 4, [](Drawing& d, int step) {
        for (double side : {-1.0, 1.0}) gun(d, 11 + side * 5, 15, 2.6, side * 0.6);
        // The marks stack downwards in a zigzag, with x alternating between 10 and 11.
        for (int i = 0; i < step; ++i) d.dot(10 + i % 2, 3 + i * 2, LAMP, 7);
    });
    steps(album, "turretsdamage", 3, [](Drawing& d, int step) {
        double wide = 2.2 + step * 0.6;
        d.capsule({11, 16, 0}, {11, 9, 0}, wide, wide, {BRASS, 0.06, 0.5});
        d.capsule({11, 8, 1}, {11, 2.4, 1}, wide * 0.9, 0.5, {DANGER, 0, 0.5});
    });
    steps(album, "turretsrate", 2, [](Drawing& d, int step) {
        gun(d, 8, 16, 3.2, 0.5);
        // Draws step + 1 flashes, each 3 further right and 1.2 higher than the one before.
        for (int i = 0; i < step + 1; ++i)
            glow(d, {13.0 + i * 3, 5.0 - i * 1.2, 4}, {14.0 + i * 3, 3.6 - i * 1.2, 4}, 0.8, FIRE, 0.2);
    });
    icon(album, "kolv5", ROOT, [](Drawing& d) {
        // Here step counts tiers, not upgrade levels. Tiers are 9 high but rise by only 5, so they
        // overlap by 4, and each higher tier lies one deeper so that the lower one covers the
        // overlap.
        for (int step = 0; step < 4; ++step) {
            double half = 15 - step * 3.4, top = 22 - step * 5.0;
            d.slab({{18 - half, top}, {18 + half, top}, {18 + half, top + 9}, {18 - half, top + 9}},
                   -step * 1.0, 1.2, {step % 2 ? DOME : PLATE, 0, 0.3}, {0, -0.3, 1});
            for (double side : {-1.0, 1.0})
                d.capsule({18 + side * (half - 1.6), top, 6}, {18 + side * (half + 0.8), top - 3, 6}, 0.9,
                          0.9, {STEEL, 0.1, 0.5});
        }
        d.capsule({18, 31, 10}, {18, 25, 10}, 3.8, 3.8, {RUBBER, -0.2});
    });
});
} // namespace
