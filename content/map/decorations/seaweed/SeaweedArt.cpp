// Where a sea once stood: weed that still sways upward, with bladders full of air.
#include "content/map/decorations/WallArt.h"
#include <cmath>

namespace {
void frond(Drawing& d, double x, double y, double angle, double length, double swing, int seed) {
    double phase = grain(int(x), int(y), seed) * 6.28;
    Material leaf = phase < 2.2 ? MOSS : SAND;
    for (double s = 0; s < length; s += 0.5) {
        double share = s / length, turned = angle + std::sin(s * 0.62 + phase) * swing;
        int tone = 2 + int(share * 4.4);
        int px = int(std::floor(x)), py = int(std::floor(y));
        d.dot(px, py, leaf, tone);
        if (share < 0.55) d.dot(px + 1, py, leaf, std::max(tone - 1, 1));
        if (int(s * 2) % 6 == 3 && share > 0.2 && share < 0.85) { // leaves, to one side and the other
            int way = int(s * 2) % 12 < 6 ? -1 : 1;
            d.dot(px + (way > 0 ? 2 : -1), py, leaf, tone);
            d.dot(px + (way > 0 ? 3 : -2), py + (std::sin(angle) > 0.5 ? 1 : -1), leaf, tone + 1);
        }
        if (int(s * 2) == int(length * 1.2) && phase > 3.6) d.stamp(px + 1, py - 1, FRUIT, {"65", "43"}); // a bladder
        x += std::cos(turned) * 0.5, y += std::sin(turned) * 0.5;
    }
}

void weed(Drawing& d, const Wall& wall, int seed) {
    moss(d, wall, BARK, 6, 1, 0.34, seed);
    for (const Wall::Root& root : wall.roots(6.5, seed + 1)) {
        double down = std::sin(root.angle), length = 8 + 4 * grain(int(root.x), int(root.y), seed + 2);
        double x = root.x - std::cos(root.angle) * 2, y = root.y - down * 2;
        if (std::fabs(down) < 0.5) frond(d, x, y, std::cos(root.angle) > 0 ? -0.75 : -2.4, length, 0.6, seed); // out and up
        else frond(d, x, y, root.angle, length + 1.5, 0.6, seed);
    }
    for (const Wall::Root& root : wall.roots(6, seed + 9)) { // and shells between them
        if (std::sin(root.angle) > -0.5 || root.chance < 0.5) continue;
        d.dot(int(root.x), int(root.y), BONE, 6);
        d.dot(int(root.x) + 1, int(root.y), BONE, 5);
        d.dot(int(root.x), int(root.y) + 1, BONE, 3);
    }
}

const Recipe RECIPE([](Album& album) {
    decoration(album, "floor2", {{12}}, 4, weed);
    decoration(album, "ceiling1", {{3}}, 4, weed);
    decoration(album, "cornerceiling1", {{11, 9}, {3, 0}}, 2, weed);
    decoration(album, "wall1", {{9}}, 3, weed);
});
} // namespace
