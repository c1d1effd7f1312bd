// Icons of the teleporter and of its upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// The size is the radius of the ring, and the other parts follow from it. For size 11 the disc has
// radius 8.8, the ring lies at depth 5.5 and the bright core at depth 11, in front of both.
void lens(Drawing& d, Vec3 at, double size) {
    d.ball(at, {size * 0.8, size * 0.8, size * 0.4}, {PORTAL, 0.08, 0.8, true});
    d.ball(at + Vec3{0, 0, size}, {size * 0.32, size * 0.36, 1}, {PORTAL, 0.32, 0, true});
    d.ring(at + Vec3{0, 0, size * 0.5}, {size, size, 1}, size * 0.17, {STEEL, 0.04, 0.6});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "teleporter", ROOT, [](Drawing& d) {
        lens(d, {18, 18, 0}, 11);
        for (int arm = 0; arm < 4; ++arm) {
            // The half step puts the arms on the diagonals, at 45, 135, 225 and 315 degrees.
            double angle = (arm + 0.5) * TURN / 4;
            Vec3 way{std::cos(angle), std::sin(angle), 0}, middle{18, 18, 8};
            d.capsule(middle + way * 11, middle + way * 15, 2.4, 1.6, {BRASS, 0.04, 0.5});
        }
    });
    steps(album, "teleporterspeed", 2, [](Drawing& d, int step) {
        lens(d, {6, 10, 0}, 5);
        for (int i = 0; i < step; ++i) arrow(d, {20.0 - i * 4, 10, 4}, {1, 0, 0}, LAMP);
        glow(d, {12, 10, 4}, {19, 10, 4}, 0.8, LAMP, 0.24);
    });
    icon(album, "teleporteritems", SMALL, [](Drawing& d) {
        lens(d, {11, 11, 0}, 7.6);
        d.ball({16, 17, 14}, {4, 3.6, 3}, {IRON, 0.06, 0.6});
    });
    icon(album, "teleporterresources", SMALL + 1, [](Drawing& d) {
        lens(d, {15, 8, 0}, 5.6);
        // The trail lies on the straight line from the lump at (5, 18) to the middle of the lens
        // at (15, 8).
        glow(d, {7, 16, 6}, {11, 12, 6}, 0.8, PORTAL, 0.28);
        d.ball({5, 18, 8}, {3.4, 3, 3}, {IRON, 0.06, 0.6});
    });
});
} // namespace
