// Cubes that grow out of blue rock side by side, as some crystals do.
#include "content/map/decorations/WallArt.h"
#include <algorithm>
#include <cmath>

namespace {
// A cube, lit from the upper left. Large ones have a smaller square cut into their face.
void cube(Drawing& d, double cx, double cy, int size, Material material, int tone) {
    int left = int(std::lround(cx - size / 2.0)), top = int(std::lround(cy - size / 2.0));
    for (int y = 0; y <= size; ++y)
        for (int x = 0; x <= size; ++x) {
            int rim = std::min({x, y, size - 1 - x, size - 1 - y}), here = tone;
            if (x == size || y == size)
                here = 0; // the cube's shadow on others behind it
            else if (rim == 0)
                here += x == 0 || y == 0 ? 2 : -1;
            else if (size > 5 && rim == 2)
                here += x <= y ? -2 : -1;
            else if (size > 5 && rim > 2)
                here += 3;
            d.dot(left + x, top + y, material, std::clamp(here, 0, 7));
        }
}

void cubes(Drawing& d, const Wall& wall, int seed) {
    struct Cube {
        double x, y, size;
        double chance;
    };
    std::vector<Cube> all;
    moss(d, wall, GLASS, 5, -0.5, 0.1, seed);
    for (const Wall::Root& root : wall.roots(3.4, seed + 1)) {
        double size = 3 + 5.5 * std::pow(grain(int(root.x), int(root.y), seed + 2), 1.6);
        double away = size * 0.25 - 1.5;
        all.push_back(
            {root.x + std::cos(root.angle) * away, root.y + std::sin(root.angle) * away, size, root.chance});
        if (root.chance > 0.6) // a small cube on its corner
            all.push_back({root.x + std::cos(root.angle) * (size * 0.7 + 1) + 1,
                           root.y + std::sin(root.angle) * (size * 0.7 + 1), size * 0.45, root.chance / 2});
    }
    std::ranges::sort(all, {}, &Cube::size); // large ones stand in front
    for (auto& one : all)
        cube(d, one.x, one.y, int(std::lround(one.size)), one.chance < 0.2 ? CRYSTAL : GLASS,
             one.chance < 0.5 ? 2 : 3);
}

const Recipe RECIPE([](Album& album) {
    decoration(album, "ceiling1", {{3}}, 4, cubes);
    decoration(album, "ceiling2", {{3}, {3}, {3}}, 3, cubes);
    decoration(album, "floor1", {{12}}, 4, cubes);
    decoration(album, "edgefloor1", {{8}}, 2, cubes);
    decoration(album, "edgeceiling1", {{1}}, 2, cubes);
});
} // namespace
