// Icons of the drone yard and of its upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Paints the drone yard and its upgrades from two small machines, carrier and dart, whose parts
// are all placed relative to a centre and a size. RECIPE names each icon and gives it a painter
// that sets these machines at pixel positions and adds shared shapes such as bolt, dome and fiend.
// Since y runs down the picture, a negative offset lies higher.
void carrier(Drawing& d, Vec3 at, double size) {
    for (double side : {-1.0, 1.0})
        d.capsule(at + Vec3{side * size * 0.3, -size, 0}, at + Vec3{side * size * 1.6, -size, 0}, size * 0.2,
                  size * 0.2, {GLASS, 0.15, 0.5});
    d.ball(at, {size, size * 0.85, size * 0.7}, {PLATE, 0.03, 0.5});
    d.ball(at + Vec3{0, -size * 0.1, size}, {size * 0.36, size * 0.36, 1}, {ENERGY, 0.25, 0, true});
}
void dart(Drawing& d, Vec3 at, double size) {
    for (double side : {-1.0, 1.0})
        d.capsule(at + Vec3{0, -size * 0.4, -1}, at + Vec3{side * size * 1.3, -size * 0.9, -1}, size * 0.3,
                  size * 0.15, {STEEL, 0.05, 0.5});
    d.capsule(at + Vec3{0, -size * 0.7, 2}, at + Vec3{0, size, 2}, size * 0.42, size * 0.16, {LAMP, 0, 0.5});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "droneyard", ROOT, [](Drawing& d) {
        carrier(d, {18, 12, 4}, 6);
        for (double side : {-1.0, 1.0})
            d.capsule({18 + side * 3, 17, 3}, {18 + side * 4, 23, 3}, 1, 0.8, {STEEL, 0.05, 0.5});
        d.ball({18, 25, 4}, {5, 4.4, 4}, {IRON, 0.08, 0.7});
    });
    steps(album, "droneyarddrone", 2, [](Drawing& d, int step) {
        // Draws one carrier more than the level, in a centred row: x is 8 and 14 at level 1, and
        // 5, 11 and 17 at level 2. Whole-number division of step would shift level 1 by half a
        // gap.
        for (int i = 0; i <= step; ++i)
            carrier(d, {11 + (i - step / 2.0) * 6, 8.0 + i % 2 * 5, double(i)}, 2.9);
    });
    icon(album, "droneyardovercharge1", SMALL, [](Drawing& d) {
        dart(d, {8, 9, 0}, 5.5);
        bolt(d, {16, 5, 5}, 1.5);
    });
    icon(album, "droneyardbattlegrid", SMALL, [](Drawing& d) {
        // Squaring i lowers both outer darts alike, to y 9, while the middle one stays at 6.
        for (int i = -1; i <= 1; ++i) dart(d, {11.0 + i * 6.6, 6.0 + i * i * 3, 0}, 3.6);
        dome(d, 11, 21, 5, PLATE);
    });
    icon(album, "droneyardbattlegridquick1", SMALL, [](Drawing& d) {
        dart(d, {11, 8, 0}, 5.5);
        for (double side : {-1.0, 1.0}) arrow(d, {11 + side * 6, 12, 4}, {0, -1, 0}, ENERGY);
    });
    icon(album, "droneyardparasites", SMALL, [](Drawing& d) {
        fiend(d, {11, 14, 0}, 5.5);
        for (int leg = -1; leg <= 1; ++leg)
            d.capsule({11.0 + leg * 3, 6, 9}, {11.0 + leg * 4.6, 10, 9}, 0.7, 0.5, {STEEL, 0.1, 0.5});
        // The limit comes after the legs, which reach down to row 10, so that it cuts only the
        // shell to its upper half.
        d.bottom = 7;
        d.ball({11, 7, 9}, {6, 4, 3}, {BRASS, 0.08, 0.6});
    });
});
} // namespace
