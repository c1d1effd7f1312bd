// The signs of gadgets that dig by themselves: robots.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// A cone whose thread catches the light.
void drill(Drawing& d, Vec3 root, Vec3 way, double length, double thick) {
    int rings = int(length * 1.4);
    for (int ring = 0; ring < rings; ++ring) {
        double share = double(ring) / rings;
        double radius = std::max(0.5, thick * (1 - share));
        d.ball(root + way * (length * share), {radius, radius, radius},
               {STEEL, ring % 3 == 0 ? 0.24 : -0.04, 0.6});
    }
}
void robot(Drawing& d, Vec3 at, double size) {
    for (double side : {-0.5, 0.7})
        d.capsule(at + Vec3{side * size, size * 0.6, 0}, at + Vec3{side * size, size * 1.4, 0}, size * 0.24,
                  size * 0.3, {STEEL, 0, 0.4});
    d.capsule(at, at + Vec3{size * 0.7, 0, 0}, size, size * 0.92, {BRASS, 0.04, 0.6});
    drill(d, at + Vec3{-size * 0.8, size * 0.1, 2}, {-1, 0, 0}, size * 1.3, size * 0.7);
    d.ball(at + Vec3{-size * 0.1, -size * 0.2, size + 1}, {size * 0.42, size * 0.42, 1},
           {LAMP, 0.3, 0, true});
}
void spring(Drawing& d, Vec3 foot, double high, int turns) {
    for (int i = 0; i < turns; ++i)
        d.ring(foot - Vec3{0, high * (i + 0.5) / turns, 0}, {4.6, 1.6}, 0.9, {STEEL, 0.14, 0.7});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "drillbot", ROOT, [](Drawing& d) { robot(d, {20, 16, 0}, 9); });
    steps(album, "drillbotdrill", 3,
          [](Drawing& d, int step) { drill(d, {17, 10, 0}, {-1, 0, 0}, 11 + step, 3.6 + step * 0.8); });
    steps(album, "drillbotstamina", 2,
          [](Drawing& d, int step) { spring(d, {11, 18, 0}, 10 + step * 3, 4 + step); });
    steps(album, "drillbotcount", 2, [](Drawing& d, int step) {
        for (int i = 0; i <= step; ++i) robot(d, {9 + i * 4.5, 11.5 - i * 3.0, -i * 8.0}, 3.6);
    });
    icon(album, "drillbottreats", SMALL, [](Drawing& d) {
        d.capsule({11, 9, 0}, {13, 3, 0}, 0.8, 0.6, {BARK, 0.1, 0.2});
        d.capsule({13, 5, 1}, {18, 3, 1}, 1.8, 0.6, {LEAF, 0.16, 0.3});
        d.ball({11, 13.5, 2}, {6, 6, 4}, {FRUIT, 0.1, 0.8});
    });
    icon(album, "drillbotfearless", SMALL + 1, [](Drawing& d) {
        fiend(d, {17, 7, -6}, 4);
        robot(d, {10, 14, 4}, 4.4);
    });
    icon(album, "drillbotturnaround", SMALL + 1, [](Drawing& d) {
        d.slab({{1, 2}, {4, 2}, {4, 21}, {1, 21}}, 0, 1, {ROCK, 0.1, 0.2});
        robot(d, {12, 14, 4}, 4);
        d.ring({13, 8, 0}, {6, 4.4}, 0.8, {LAMP, 0.16, 0, true}, 3.3, 6.2);
        arrow(d, {19.4, 9, 2}, {0.2, 0.98, 0}, LAMP);
    });
});
} // namespace
