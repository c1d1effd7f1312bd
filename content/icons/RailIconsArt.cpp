// Icons of the gadgets that ride over the hull, and of their upgrades.
#include "content/icons/Icons.h"
#include <cmath>
#include <string>

namespace {
// A gun that points to the upper right.
void gun(Drawing& d, Vec3 foot, double size, double thick, int barrels) {
    for (int i = 0; i < barrels; ++i) {
        // Spreads the barrels evenly around the foot: a single one gets 0, two at size 6 get -1.5
        // and 1.5.
        double aside = (i - (barrels - 1) / 2.0) * size * 0.5;
        // The shift (1, 0.6) is at right angles to the barrel's direction (0.9, -1.5), so several
        // barrels lie parallel, side by side, instead of sliding along each other.
        Vec3 from{foot.x + aside, foot.y - size * 0.4 + aside * 0.6, 2},
            to = from + Vec3{size * 0.9, -size * 1.5, 0};
        d.capsule(from, to, thick, thick * 0.85, {STEEL, 0.04, 0.5});
        d.ball(to, {thick * 1.3, thick * 1.3, 2}, {BRASS, 0.08, 0.5});
    }
    d.ball({foot.x, foot.y - size * 0.3, 5}, {size, size * 0.8, size * 0.6}, {PLATE, 0, 0.5});
    d.capsule({foot.x - size, foot.y + 1, 7}, {foot.x + size, foot.y + 1, 7}, 1.2, 1.2, {TRIM, 0, 0.4});
}

// The width of a tooth is a fixed angle of 0.4 at its base, whatever the number of teeth. With 14
// teeth they are about 0.45 apart; from 16 on they would overlap.
void disc(Drawing& d, Vec3 middle, double radius, int teeth) {
    for (int i = 0; i < teeth; ++i) {
        auto at = [&](double lean, double far) {
            double angle = i * TURN / teeth + lean;
            return Vec3{middle.x + std::cos(angle) * far, middle.y + std::sin(angle) * far, 0};
        };
        // The base starts inside the disc, which covers it up to radius - 0.5. The tip lies beyond
        // the leading edge of the base, at 0.26 against 0.2, so the teeth hook in one direction.
        d.slab({at(-0.2, radius - 1.5), at(0.2, radius - 1.5), at(0.26, radius + 2)}, 2, 0.5,
               {STEEL, 0.16, 0.6});
    }
    d.ball({middle.x, middle.y, 3}, {radius - 0.5, radius - 0.5, 2}, {STEEL, 0, 0.7});
    d.ball({middle.x, middle.y, 6}, {radius * 0.3, radius * 0.3, 1}, {TRIM, 0.06, 0.5});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "autocannon", ROOT, [](Drawing& d) { gun(d, {14, 30, 0}, 11, 3, 1); });
    icon(album, "autocannonheavy", SMALL, [](Drawing& d) { gun(d, {8, 18, 0}, 6, 2.8, 1); });
    icon(album, "autocannonfast", SMALL, [](Drawing& d) { gun(d, {8, 18, 0}, 6, 1.3, 2); });
    icon(album, "autocannonshotgun", SMALL + 1, [](Drawing& d) {
        gun(d, {7, 20, 0}, 5, 1.8, 1);
        for (Vec3 bullet : {Vec3{12, 4, 3}, Vec3{16, 6.5, 3}, Vec3{19, 10.5, 3}})
            d.ball(bullet, {1.8, 1.8, 1}, {LAMP, 0.25, 0, true});
    });
    icon(album, "autocannonautonomy", SMALL + 1, [](Drawing& d) {
        gun(d, {7, 20, 0}, 5, 1.8, 1);
        d.ball({17, 14, 4}, {4.4, 4.4, 2}, {BONE, 0.1, 0.4});
        d.ball({18, 13.5, 8}, {1.9, 1.9, 1}, {ENERGY, 0.1, 0, true});
    });
    icon(album, "chainsaw", ROOT, [](Drawing& d) { disc(d, {18, 18, 0}, 13, 14); });
    steps(
        album, "chainsaw", 3, [](Drawing& d, int step) { disc(d, {11, 9.5, 0}, 4 + step, 7 + step * 2); }, 2);
    // The centres are about 10.8 apart. The bodies, with radius 4.5, stay clear of each other,
    // while the teeth, which reach 7, mesh.
    icon(album, "chainsawdouble", SMALL + 1,
         [](Drawing& d) { disc(d, {7, 14, 0}, 5, 9), disc(d, {16, 8, 0}, 5, 9); });
});
} // namespace
