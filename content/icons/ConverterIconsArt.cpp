// Icons of the converter and of its upgrades: lumps that go round in a drum.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Draws lumps of ore, arrows and the drum that they turn in. A lump is two overlapping balls in
// one material, so the same shape serves for iron and water. The recipe sets lumps against arrows
// to show speed, a cycle, or one lump that becomes two.
void lump(Drawing& d, Vec3 at, double size, Material ore) {
    d.ball(at, {size, size * 0.86, size * 0.7}, {ore, 0.06, 0.5});
    d.ball(at + Vec3{size * 0.5, size * 0.3, size * 0.3}, {size * 0.6, size * 0.55, size * 0.5},
           {ore, 0, 0.5});
}
// An arc with an arrow's tip.
void turning(Drawing& d, Vec3 middle, double radius, double from) {
    d.ring(middle, {radius, radius, 1}, 0.8, {LAMP, 0.2, 0, true}, from, from + 2.3);
    double end = from + 2.3;
    // The tip sits 1.5 beyond the arc's end, along the tangent in the direction of growing angles,
    // which is clockwise here.
    arrow(d,
          middle + Vec3{std::cos(end) * radius, std::sin(end) * radius, 0} +
              Vec3{-std::sin(end), std::cos(end), 0} * 1.5,
          {-std::sin(end), std::cos(end), 0}, LAMP);
}

const Recipe RECIPE([](Album& album) {
    icon(album, "converter", ROOT, [](Drawing& d) {
        d.capsule({12, 18, 0}, {24, 18, 0}, 13, 13, {BRASS, -0.02, 0.5});
        // The drum's front is at z 13, so mouth, rim and lumps follow at 14, 17 and 18 to stay
        // visible.
        d.ball({18, 18, 14}, {9.5, 9.5, 1.5}, {RUBBER, 0, 0.2});
        d.ring({18, 18, 17}, {9.8, 9.8, 1}, 1.4, {STEEL, 0.1, 0.7});
        lump(d, {14.5, 20, 18}, 3, IRON);
        lump(d, {21.5, 16, 18}, 3, WATER);
    });
    icon(album, "converterrates", SMALL, [](Drawing& d) {
        lump(d, {6, 14, 2}, 3.6, IRON);
        arrow(d, {16, 17, 3}, {0, 0.9, 0}, LAMP), arrow(d, {16, 11, 3}, {0, 0.9, 0}, LAMP);
    });
    icon(album, "converterqueue", SMALL, [](Drawing& d) {
        lump(d, {10.5, 11, 0}, 3, IRON);
        // 3.54 is 0.4 plus half a turn. Each arc takes 2.3 of its 3.14, which leaves room for the
        // tips.
        turning(d, {11, 11, 4}, 7.5, 0.4), turning(d, {11, 11, 4}, 7.5, 3.54);
    });
    icon(album, "converterirontoiron", SMALL + 1, [](Drawing& d) {
        lump(d, {5, 11, 2}, 2.8, IRON);
        arrow(d, {12.5, 11.5, 3}, {0.9, 0, 0}, LAMP);
        lump(d, {17, 6.5, 2}, 2.8, IRON), lump(d, {17, 16.5, 2}, 2.8, IRON);
    });
});
} // namespace
