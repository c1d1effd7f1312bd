// Meadows of the upper layers: soft grass with small flowers, and its roots through the ceilings.
#include "content/map/decorations/WallArt.h"
#include <cmath>

namespace {
void flower(Drawing& d, Vec3 at, int seed) {
    int x = int(at.x), y = int(at.y);
    d.stamp(x - 1, y - 1, grain(x, y, seed) < 0.5 ? BONE : FRUIT, {"66", "54"});
}

// Grass that grows up from floors, and out of walls and then up. From ceilings long roots hang down.
void meadow(Drawing& d, const Wall& wall, int seed) {
    moss(d, wall, MOSS, 7, 1.5, 0.42, seed);
    for (const Wall::Root& root : wall.roots(1.5, seed + 1)) {
        double down = std::sin(root.angle), length = 3.5 + 5.5 * grain(int(root.x), int(root.y), seed + 2);
        Wall::Root from = root;
        from.x -= std::cos(root.angle) * 2, from.y -= down * 2;
        if (down > 0.5) { // the thread of a root
            from.angle += (root.chance - 0.5) * 0.5;
            blade(d, from, length * 1.2, (root.chance - 0.5) * 1.2, 0, root.chance < 0.4 ? BARK : MOSS, 4);
            continue;
        }
        from.angle += (root.chance - 0.5) * 1.1;
        double bend =
            std::fabs(down) < 0.5 ? (std::cos(root.angle) > 0 ? -1.2 : 1.2) : (root.chance - 0.5) * 1.6;
        Vec3 tip = blade(d, from, length + 1, bend, 1, root.chance < 0.35 ? MOSS : LEAF, 4);
        if (root.chance > 0.86 && down < -0.5) flower(d, tip, seed);
    }
}
void tallMeadow(Drawing& d, const Wall& wall, int seed) {
    meadow(d, wall, seed);
    for (int i = 0; i < 3; ++i) { // tall stalks that rise above the grass
        double x = 10 + i * 13 + 5 * grain(i, 0, seed);
        Vec3 tip = blade(d, {x, 13, -1.5708 + (grain(i, 1, seed) - 0.5) * 0.5, 0}, 10,
                         (grain(i, 2, seed) - 0.5) * 1.4, 0, LEAF, 5);
        if (grain(i, 3, seed) < 0.5)
            flower(d, tip, seed + i);
        else
            for (int k = 0; k < 4; ++k) d.dot(int(tip.x) + (k & 1), int(tip.y) + k - 1, SAND, 6 - k / 2);
    }
}

const Recipe RECIPE([](Album& album) {
    decoration(album, "ceiling1", {{3}, {3}}, 3, meadow);
    decoration(album, "cornerceiling1", {{11, 9}, {3, 0}}, 2, meadow);
    decoration(album, "floor1", {{12}}, 4, meadow);
    decoration(album, "floor2", {{12}, {12}}, 3, tallMeadow);
    decoration(album, "cornerfloor1", {{9, 13}, {0, 12}}, 2, meadow);
    decoration(album, "edgefloor1", {{8}}, 2, meadow);
    decoration(album, "edgeceiling1", {{1}}, 2, meadow);
});
} // namespace
