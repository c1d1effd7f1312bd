// Icons of the stun laser and of its upgrades.
#include "content/icons/Icons.h"

namespace {
// The lamp of the stun laser, which points to the upper right. `far` is the length of its beam.
void lamp(Drawing& d, Vec3 foot, double size, double far) {
    Vec3 bulb = foot + Vec3{size * 0.6, -size * 1.1, 4};
    if (far > 0) glow(d, bulb, bulb + Vec3{far * 0.7, -far, -3}, size * 0.22, CORE, 0.3);
    d.capsule(foot, bulb, size * 0.5, size * 0.4, {BRASS, 0, 0.5});
    d.ball(bulb, {size * 0.62, size * 0.62, size * 0.5}, {CORE, 0.15, 0.9});
    d.capsule({foot.x - size, foot.y + 1, 7}, {foot.x + size, foot.y + 1, 7}, 1.2, 1.2, {TRIM, 0, 0.4});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "stunlaser", ROOT, [](Drawing& d) { lamp(d, {12, 30, 0}, 9, 16); });
    steps(album, "stunlaserstrength", 2, [](Drawing& d, int step) { lamp(d, {7, 16, 0}, 4.5 + step, 9); });
    icon(album, "stunlasertracking", SMALL, [](Drawing& d) {
        lamp(d, {11, 17, 0}, 5, 0);
        arrow(d, {20, 9, 6}, {1, 0, 0}, LAMP);
        arrow(d, {2, 9, 6}, {-1, 0, 0}, LAMP);
    });
    steps(album, "stunlaserarea", 2, [](Drawing& d, int step) {
        d.ring({11, 9.5, 0}, {6.0 + step, 6.0 + step, 1}, 0.9, {CORE, 0.25, 0, true});
        fiend(d, {11, 10, 2}, 3.6);
    });
    icon(album, "stunlaserautonomy", SMALL + 1, [](Drawing& d) {
        lamp(d, {7, 20, 0}, 5, 9);
        d.ball({17, 15, 4}, {4.4, 4.4, 2}, {BONE, 0.1, 0.4});
        d.ball({18, 14.5, 8}, {1.9, 1.9, 1}, {ENERGY, 0.1, 0, true});
    });
});
} // namespace
