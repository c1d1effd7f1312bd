// A hairy growth on red rock.
#include "content/map/decorations/WallArt.h"
#include <cmath>

namespace {
// Short fur for small pieces, and the ground layer of grown(). Moss comes first, so that the hairs
// lie over it.
void pelt(Drawing& d, const Wall& wall, int seed) {
    moss(d, wall, CLOTH, 7, 2.5, 0.36, seed);
    for (const Wall::Root& root : wall.roots(1.25, seed + 1)) { // hairs that lean a little to one side
        double length = 3 + 3.5 * grain(int(root.x), int(root.y), seed + 2);
        // A wave across the picture, so that neighbouring hairs lean alike. It serves as both lean
        // and bend, so a tip turns by up to 1 radian.
        double comb = 0.5 * std::sin(root.x * 0.35 + root.y * 0.3 + seed);
        // Starts one pixel inside the rock, so that no gap shows at the foot.
        Wall::Root from{root.x - std::cos(root.angle), root.y - std::sin(root.angle), root.angle + comb, 0};
        blade(d, from, length, comb, 0, root.chance < 0.25 ? FRUIT : CLOTH, 4 + int(root.chance * 2));
    }
}
void grown(Drawing& d, const Wall& wall, int seed) {
    pelt(d, wall, seed);
    for (const Wall::Root& root : wall.roots(9, seed + 5)) { // knobs on long hairs
        // Roots come about once in 9 pixels and 0.7 of them stay, so there is a knob about every
        // 13 pixels.
        if (root.chance < 0.3) continue;
        double length = 5 + 3 * root.chance;
        Vec3 tip =
            blade(d, {root.x, root.y, root.angle + (root.chance - 0.6) * 0.8, 0}, length, 0.4, 0, CLOTH, 5);
        int x = int(tip.x), y = int(tip.y);
        d.stamp(x - 1, y - 1, FRUIT, {"57.", "465", ".4."});
    }
}

// The shapes must equal those in DecorPattern.cpp. Walls have their rock on the left here; flipped
// patterns serve the right.
const Recipe RECIPE([](Album& album) {
    decoration(album, "cornerfloor1", {{9, 13}, {0, 12}}, 2, grown);
    decoration(album, "ceiling1", {{3}, {3}}, 3, grown);
    decoration(album, "cornerceiling1", {{11, 9}, {3, 0}}, 2, grown);
    decoration(album, "edgefloor1", {{8}}, 2, pelt);
    decoration(album, "edgeceiling1", {{2}}, 2, pelt);
    decoration(album, "floor1", {{12}, {12}}, 3, grown);
    decoration(album, "floor2", {{12}}, 4, pelt);
    decoration(album, "wall1", {{9, 9}}, 3, grown);
    decoration(album, "wall2", {{9}}, 3, pelt);
});
} // namespace
