// Seaweed with bladders full of air. It grows up from floors and walls, and hangs from ceilings.
#include "content/map/decorations/WallArt.h"
#include <cmath>

namespace {
// A frond of seaweed: a wavy ribbon with ruffled edges.
void frond(Drawing& d, double x, double y, double angle, double length, int seed) {
    double phase = grain(int(x * 2), int(y * 2), seed) * 6.28, cx = std::cos(angle), cy = std::sin(angle);
    Material leaf = phase < 1.8 ? MOSS : SAND;
    for (double s = 0; s < length; s += 0.4) {
        double share = s / length, wave = std::sin(s * 0.6 + phase) * (0.5 + 1.3 * share);
        double ruffle = 0.9 + 0.7 * std::sin(s * 1.9 + phase), half = ruffle * (1.15 - share);
        int tone = 2 + int(share * 3.6);
        for (double side = -half; side <= half; side += 0.4) {
            int px = int(std::floor(x + cx * s - cy * (wave + side))),
                py = int(std::floor(y + cy * s + cx * (wave + side)));
            d.dot(px, py, leaf, tone + (std::fabs(side) < 0.35 ? -1 : 1));
        }
    }
    if (phase > 4)
        d.stamp(int(x + cx * length * 0.55 + 1), int(y + cy * length * 0.55), FRUIT,
                {"65", "43"}); // an air bladder
}

void weed(Drawing& d, const Wall& wall, int seed) {
    moss(d, wall, BARK, 6, 1, 0.44, seed);
    for (const Wall::Root& root : wall.roots(4.2, seed + 1)) {
        double down = std::sin(root.angle), length = 8 + 4 * grain(int(root.x), int(root.y), seed + 2);
        double x = root.x - std::cos(root.angle) * 2, y = root.y - down * 2;
        // Seaweed on a wall grows outward and up.
        if (std::fabs(down) < 0.5)
            frond(d, x, y, std::cos(root.angle) > 0 ? -0.75 : -2.4, length, seed);
        else
            frond(d, x, y, root.angle, length + 2, seed);
    }
    for (const Wall::Root& root : wall.roots(6, seed + 9)) { // shells between the fronds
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
