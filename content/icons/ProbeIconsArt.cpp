// Icons of the probe and its upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Shows the probe as rings around a bright dot, and its upgrades as variations of that motif with
// ore, rock or a foe added. The lambda in RECIPE chooses centre, reach and number of rings for a
// picture. Radii are equal shares of reach, so the outermost ring lies at reach whatever the
// count: 15 and 3 give 5, 10 and 15.
void rings(Drawing& d, Vec3 middle, double reach, int count) {
    for (int i = 1; i <= count; ++i)
        d.ring(middle, {reach * i / count, reach * i / count}, reach * 0.07 + 0.4,
               {COBALT, 0.3 - 0.08 * i, 0, true});
    d.ball(middle + Vec3{0, 0, 4}, {reach * 0.18, reach * 0.18, 1}, {LAMP, 0.3, 0, true});
}
void lump(Drawing& d, Vec3 at, double size, Material material) {
    d.ball(at, {size, size * 0.9, size * 0.8}, {material, 0.08, 0.6});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "probe", ROOT, [](Drawing& d) {
        rings(d, {18, 18, 0}, 15, 3);
        lump(d, {27, 11, 6}, 3.4, IRON), lump(d, {9, 25, 6}, 3, WATER);
    });
    steps(album, "proberange", 2,
          [](Drawing& d, int step) { rings(d, {11, 9.5, 0}, 6 + step * 1.4, 1 + step); });
    steps(album, "probecharges", 2, [](Drawing& d, int step) {
        // Centres the row on x 11: step 1 gives 7.8 and 14.2, step 2 gives 4.6, 11 and 17.4.
        // Dividing by 2 instead of 2.0 would round down and push the pair of step 1 to the right.
        for (int i = 0; i <= step; ++i) rings(d, {11 + (i - step / 2.0) * 6.4, 10, 0}, 3, 1);
    });
    icon(album, "probechambers", SMALL, [](Drawing& d) {
        rings(d, {11, 11, 0}, 9.5, 2);
        d.slab({{7, 8}, {15, 8}, {15, 15}, {7, 15}}, 6, 1.4, {RELIC, 0.12, 0.5});
    });
    icon(album, "probeore", SMALL, [](Drawing& d) {
        rings(d, {11, 11, 0}, 9.5, 2);
        lump(d, {8, 12, 6}, 3.6, IRON), lump(d, {14, 9, 7}, 3, SAND);
    });
    icon(album, "proberock", SMALL, [](Drawing& d) {
        for (double x : {5.5, 16.5})
            for (double y : {5.5, 16.5})
                d.slab({{x - 4.5, y - 4.5}, {x + 4.5, y - 4.5}, {x + 4.5, y + 4.5}, {x - 4.5, y + 4.5}}, 0,
                       1.4, {ROCK, 0.16, 0.2});
        rings(d, {11, 11, 6}, 7, 1);
    });
    icon(album, "probeautorecharge", SMALL + 1, [](Drawing& d) {
        // The ring is left open on the right, from 5.6 round to 0.4 radians.
        d.ring({11.5, 11.5, 0}, {8.5, 8.5}, 1.2, {LAMP, 0.2, 0, true}, 0.4, 5.6);
        rings(d, {11.5, 11.5, 0}, 4, 1);
    });
    icon(album, "proberechargeafterbattle", SMALL + 1, [](Drawing& d) {
        fiend(d, {8, 9, 0}, 5);
        rings(d, {16, 16, 8}, 4.6, 1);
    });
});
} // namespace
