// Icons of the hammers on the hull and of their upgrades.
#include "content/icons/Icons.h"
#include <string>

namespace {
// Paints hammers whose shape is given in units of their size, measured from the point they strike.
// A side of -1 or 1 mirrors the shape, so pair can draw two hammers that meet at one point, and
// ray adds three beams rising above them. RECIPE combines these for the weapon and its upgrades.
void hammer(Drawing& d, Vec3 face, double size, double side) {
    // Only x is mirrored, and z stays in pixels. With size 7.5, side -1 and a face at (18, 16),
    // the handle's end (1.5, 2.3) lands on (6.75, 33.25).
    auto at = [&](double x, double y, double z) { return face + Vec3{side * x * size, y * size, z}; };
    d.capsule(at(0.9, 0.3, 0), at(1.5, 2.3, 0), size * 0.24, size * 0.28, {BRASS, 0, 0.4});
    d.capsule(at(0.75, 0, 4), at(1.5, -0.1, 4), size * 0.6, size * 0.55, {STEEL, 0, 0.5});
    // The plate starts 0.05 of the size from the struck point, so a pair leaves a narrow gap
    // instead of merging.
    d.capsule(at(0.3, -0.5, 6), at(0.3, 0.55, 6), size * 0.25, size * 0.25, {STEEL, 0.16, 0.7});
}
void pair(Drawing& d, double x, double y, double size) {
    for (double side : {-1.0, 1.0}) hammer(d, {x, y, 0}, size, side);
}
void ray(Drawing& d, double x, double y, double wide, double high) {
    for (double side : {-1.0, 0.0, 1.0})
        glow(d, {x + side * wide * 0.5, y, 9}, {x + side * wide, y - high * (side == 0 ? 1.2 : 1), 9}, 0.8,
             LAMP, 0.26);
}

const Recipe RECIPE([](Album& album) {
    icon(album, "shockwave", ROOT, [](Drawing& d) { pair(d, 18, 16, 7.5), ray(d, 18, 8, 6, 5); });
    steps(album, "shockwavesize", 3, [](Drawing& d, int step) { hammer(d, {4, 8, 0}, 4.6 + step * 0.7, 1); });
    icon(album, "shockwavequick", SMALL, [](Drawing& d) {
        hammer(d, {3, 9, 0}, 4.6, 1);
        // A way shorter than 1 shrinks the arrowhead, here from 3.4 to 3.06 pixels.
        arrow(d, {20, 6, 9}, {0.9, 0, 0}, LAMP), arrow(d, {20, 15, 9}, {0.9, 0, 0}, LAMP);
    });
    // One pixel more than SMALL gives a stored width of 46, the one that marks a supplement.
    icon(album, "shockwavedamage", SMALL + 1,
         [](Drawing& d) { pair(d, 11.5, 11, 4.6), ray(d, 11.5, 6, 5, 4); });
});
} // namespace
