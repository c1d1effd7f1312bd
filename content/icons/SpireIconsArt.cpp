// Icons of the spire and of its upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Draws the spire as a mast with a charged ball on top, and its split shots as splinters around a
// core. RECIPE varies the height, size and count of these for the upgrades. The mast is placed by
// its top, and foot is the y where it ends, so the size can grow without moving either end.
void mast(Drawing& d, Vec3 top, double foot, double size) {
    d.capsule(top, {top.x, foot, 0}, size * 0.5, size * 0.7, {BRASS, 0, 0.6});
    // The two bands lie 1.3 and 2.3 sizes below the top, clear of the ball, which ends at 1.
    for (int turn = 1; turn < 3; ++turn)
        d.capsule({top.x - size, top.y + size * (turn + 0.3), 4},
                  {top.x + size, top.y + size * (turn + 0.3), 4}, size * 0.25, size * 0.25,
                  {TRIM, 0.04, 0.5});
    d.ball(top + Vec3{0, 0, 5}, {size, size, size * 0.7}, {ENERGY, 0.15, 0.9});
}
void splinters(Drawing& d, int count) {
    for (int i = 0; i < count; ++i) {
        // Spreads the splinters evenly around straight up, 0.75 radians apart. Three cover 1.5
        // radians; eight cover 5.25, less than a full turn, so a gap remains at the bottom.
        double angle = -TURN / 4 + (i - (count - 1) / 2.0) * 0.75;
        Vec3 way{std::cos(angle), std::sin(angle), 0};
        // Starts at 4 from the middle, outside the core with its radius of 3.
        glow(d, Vec3{11, 12, 0} + way * 4, Vec3{11, 12, 0} + way * 9, 1, ENERGY, 0.25);
    }
    d.ball({11, 12, 4}, {3, 3, 2}, {FIRE, 0.1, 0.4});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "spire", ROOT, [](Drawing& d) {
        mast(d, {13, 12, 0}, 34, 5);
        bolt(d, {27, 6, 4}, 1.5);
    });
    steps(album, "spirecapacity", 2, [](Drawing& d, int step) { mast(d, {11, 6, 0}, 18, 2.8 + step * 0.4); });
    icon(album, "spiresplitshot", SMALL, [](Drawing& d) { splinters(d, 3); });
    icon(album, "spiresplitshot2", SMALL, [](Drawing& d) { splinters(d, 8); });
    for (int step : {1, 2})
        icon(album, step == 1 ? "spirestuntrap" : "spirestuntrap2", SMALL, [=](Drawing& d) {
            d.ring({11, 11, 0}, {8.5, 8.5, 1}, 0.9, {ENERGY, 0.25, 0, true});
            // The first trap shows a plain core in the ring, the second a caught fiend.
            step == 1 ? d.ball({11, 11, 2}, {3, 3, 2}, {FIRE, 0.1, 0.4}) : fiend(d, {11, 12, 2}, 4);
        });
    icon(album, "spireautonomy", SMALL + 1, [](Drawing& d) {
        mast(d, {8, 6, 0}, 21, 3);
        d.ball({17, 15, 4}, {4.4, 4.4, 2}, {BONE, 0.1, 0.4});
        d.ball({18, 14.5, 8}, {1.9, 1.9, 1}, {ENERGY, 0.1, 0, true});
    });
});
} // namespace
