// Icons of the condenser and the Kolv's armour, and of their upgrades.
#include "content/icons/Icons.h"
#include <cmath>
#include <string>

namespace {
// Draws the glass and water parts of the condenser and the plated dome of the armour. Drop, coil
// and bottle are combined at different sizes for the condenser and its upgrades, while `scales`
// alone makes the armour's pictures. Positions mostly follow from a foot or ground line, with y
// growing downwards.
void drop(Drawing& d, Vec3 at, double size) {
    d.ball({at.x, at.y, at.z}, {size, size, size * 0.7}, {WATER, 0.06, 0.7});
    d.capsule({at.x, at.y - size * 0.5, at.z}, {at.x, at.y - size * 1.9, at.z}, size * 0.7, 0.3,
              {WATER, 0.1, 0.7});
}
void coil(Drawing& d, double middle, double top, double wide, double high) {
    // `share` runs from 0 at the top to 1 at the bottom while the point circles 2.5 times. The
    // cosine moves it to the front and back, so windings cross in depth.
    auto at = [=](double share) {
        return Vec3{middle + std::sin(share * TURN * 2.5) * wide, top + share * high,
                    std::cos(share * TURN * 2.5) * wide * 0.6};
    };
    for (int i = 0; i < 50; ++i)
        d.capsule(at(i / 50.0), at((i + 1) / 50.0), wide * 0.2, wide * 0.2, {GLASS, 0.06, 0.9});
}
void bottle(Drawing& d, double x, double foot, double size) {
    d.ball({x, foot - size, 3}, {size, size, size * 0.7}, {WATER, -0.02, 0.8});
    // The neck's lower end lies inside the belly, so no gap shows: for foot 33 and size 5 it is at
    // y 24.5, below the belly's top at 23.
    d.capsule({x, foot - size * 2.6, 3}, {x, foot - size * 1.7, 3}, size * 0.36, size * 0.4, {GLASS, 0, 0.9});
}

// Plates that overlap like scales over half a dome.
void scales(Drawing& d, double middle, double ground, double reach, int plates) {
    // The dome's ball is centred on the ground line, so its lower half has to be cut off. The
    // limits are not reset here and hold for whatever is drawn on `d` afterwards.
    d.top = 0, d.bottom = ground;
    d.ball({middle, ground, 0}, {reach * 0.8, reach * 1.1, reach * 0.5}, {DOME, -0.14, 0.3});
    // Draws one plate more than `plates`, as both ends count: 5 gives 6. `plates` must be at least
    // 1, as the angle is divided by it.
    for (int i = 0; i <= plates; ++i) {
        double angle = std::numbers::pi * (0.08 + 0.84 * i / plates);
        Vec3 at{middle - std::cos(angle) * reach, ground - std::sin(angle) * reach * 1.3, 8.0 + i % 2};
        // Runs along the curve of the dome at this plate; 0.42 is about 0.32 times the 1.3 by
        // which the dome is stretched upwards.
        Vec3 along{std::sin(angle) * reach * 0.32, -std::cos(angle) * reach * 0.42, 0};
        d.capsule(at - along, at + along, reach * 0.16, reach * 0.16, {STEEL, 0.06, 0.6});
        d.ball(at + Vec3{0, 0, 4}, {1, 1, 1}, {BRASS, 0.2, 0.5});
    }
}

const Recipe RECIPE([](Album& album) {
    icon(album, "condenser", ROOT, [](Drawing& d) {
        d.capsule({7, 5, 2}, {29, 5, 2}, 2, 2, {BRASS, 0.04, 0.5});
        coil(d, 18, 7, 7, 12);
        bottle(d, 18, 33, 5);
    });
    icon(album, "condenserspeed", SMALL, [](Drawing& d) {
        coil(d, 9, 3, 5, 11);
        drop(d, {9, 18.5, 3}, 2.4);
        arrow(d, {18, 14, 3}, {0, 0.9, 0}, LAMP), arrow(d, {18, 9, 3}, {0, 0.9, 0}, LAMP);
    });
    icon(album, "condenserstorage", SMALL, [](Drawing& d) {
        for (double x : {6.0, 16.0}) bottle(d, x, 18, 4.2);
    });
    icon(album, "condenserautocollect", SMALL + 1, [](Drawing& d) {
        bottle(d, 11.5, 12, 3.6);
        d.slab({{5, 16}, {18, 16}, {16, 21}, {7, 21}}, 0, 1, {PLATE, 0, 0.4});
        arrow(d, {11.5, 15.5, 5}, {0, 0.9, 0}, LAMP);
    });
    icon(album, "condenserovercharge", SMALL + 1, [](Drawing& d) {
        drop(d, {7, 15, 2}, 4);
        // Three strokes make the lightning; each starts where the one before ends.
        glow(d, {17, 3, 3}, {14, 11, 3}, 1, ENERGY, 0.25),
            glow(d, {14, 11, 3}, {18.5, 11, 3}, 1, ENERGY, 0.25);
        glow(d, {18.5, 11, 3}, {15.5, 20, 3}, 1, ENERGY, 0.25);
    });
    icon(album, "kolvarmor", ROOT, [](Drawing& d) { scales(d, 18, 32, 15, 5); });
    // The reach grows with each step, but `step / 2` is a whole number, so a plate is added only
    // at even steps.
    steps(
        album, "kolvarmor", 3, [](Drawing& d, int step) { scales(d, 11, 17.5, 6 + step, 3 + step / 2); }, 2);
});
} // namespace
