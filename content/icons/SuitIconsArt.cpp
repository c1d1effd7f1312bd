// Icons of the gadgets that Tarrows wear, and of their upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Draws bursts, charge cells and an eye, from which RECIPE composes the pictures of the blaster
// and the teleporter. Each shape takes its place and size, so the upgrades differ mainly in size
// and number. Long and short rays of a burst alternate, so rays should be even: an odd number
// would put two long ones side by side.
void blast(Drawing& d, Vec3 middle, double radius, int rays) {
    for (int ray = 0; ray < rays; ++ray) {
        double angle = (ray + 0.25) * TURN / rays;
        Vec3 way{std::cos(angle), std::sin(angle), 0};
        d.capsule(middle, middle + way * radius * (ray % 2 ? 0.75 : 1), radius * 0.24, 0.6,
                  {FIRE, 0.12, 0, true});
    }
    d.ball(middle + Vec3{0, 0, 4}, {radius * 0.42, radius * 0.42, 2}, {LAMP, 0.28, 0, true});
}
void cell(Drawing& d, Vec3 foot, double size) {
    // The round ends add size at both sides, so a cell is four sizes high: with foot y 14 and size
    // 2.4 it spans 6.8 to 16.4.
    d.capsule(foot, foot - Vec3{0, size * 2, 0}, size, size, {BRASS, 0.02, 0.5});
    glow(d, foot + Vec3{0, -size * 0.4, size + 2}, foot + Vec3{0, -size * 1.6, size + 2}, size * 0.4, FIRE,
         0.2);
}

void eye(Drawing& d, Vec3 middle, double size) {
    d.ball(middle, {size, size * 0.8, size * 0.5}, {STEEL, 0.02, 0.5});
    // The iris lies a full size forward, beyond the eyeball's depth of half a size, and the pupil
    // another 3 beyond that.
    d.ball(middle + Vec3{0, 0, size}, {size * 0.62, size * 0.5, 2}, {PORTAL, 0, 0, true});
    d.ball(middle + Vec3{0, 0, size + 3}, {size * 0.24, size * 0.28, 2}, {PORTAL, 0.32, 0, true});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "suitblaster", ROOT, [](Drawing& d) {
        blast(d, {18, 18, 0}, 16, 12);
        d.ball({18, 19, 9}, {6.4, 6.4, 4}, {STEEL, 0.02, 0.5});
        d.ball({18, 17, 13}, {4, 2.4, 2}, {LAMP, 0.24, 0, true});
    });
    steps(album, "suitblasterradius", 2,
          [](Drawing& d, int step) { blast(d, {11, 9.5, 0}, 6 + step * 1.5, 10); });
    steps(album, "suitblastercharge", 2, [](Drawing& d, int step) {
        // Step 1 puts the cells at x 8 and 14, step 2 at 5, 11 and 17.
        for (int i = 0; i <= step; ++i) cell(d, {11 + (i - step / 2.0) * 6, 14, 0}, 2.4);
    });
    icon(album, "suitblasterline", SMALL, [](Drawing& d) {
        // The blasts shrink from 4.4 to 3.2 as they move right, and each lies 3 further forward
        // than the last.
        for (int i = 0; i < 3; ++i) blast(d, {4.5 + i * 5.5, 11, i * 3.0}, 4.4 - i * 0.6, 8);
        arrow(d, {21, 11, 14}, {1, 0, 0}, LAMP);
    });
    icon(album, "suitblasterreserve", SMALL + 1, [](Drawing& d) {
        cell(d, {8, 17, 0}, 3.4);
        bolt(d, {16, 4, 8}, 1.1);
    });
    icon(album, "tarrowonewayteleporter", ROOT, [](Drawing& d) {
        d.ring({18, 18, 0}, {15, 15}, 1.6, {PORTAL, 0.1, 0, true}, 0.5, 5.6);
        eye(d, {18, 18, 4}, 11);
    });
    steps(album, "tarrowonewayteleporterquick", 2,
          [](Drawing& d, int step) { eye(d, {11, 10, 0}, 6 + step); });
});
} // namespace
