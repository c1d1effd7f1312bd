/*
 * Paints plants on a piece of rock that is built from corner layouts. decoration() makes the Wall
 * and runs a painter for each variant; painters lay moss along the surface and draw blades from
 * the places that roots() finds. All of this rests on isSolid(), with which out() measures the
 * distance to the surface.
 */
#include "content/map/decorations/WallArt.h"
#include <algorithm>
#include <cmath>

// Finds the tile, then tests the bit of the quarter that holds the pixel. With layout 9, pixel (5,
// 20) is at the lower left, bit 8, and so is solid.
bool Wall::isSolid(int x, int y) const {
    x = std::clamp(x, 0, width() - 1), y = std::clamp(y, 0, height() - 1);
    int layout = columns[size_t(x / TILE)][size_t(y / TILE)];
    bool right = x % TILE >= HALF, low = y % TILE >= HALF;
    return layout & (low ? right ? 4 : 8 : right ? 2 : 1);
}

// Searches 12 pixels each way for the nearest pixel of the other kind, so the result never goes
// beyond 12 or -12. The surface lies half a pixel before that pixel's centre: on a floor, row 11
// gives 0.5 and row 12 gives -0.5.
double Wall::out(double x, double y) const {
    bool solid = isSolid(int(std::floor(x)), int(std::floor(y)));
    double nearest = HALF;
    for (int dy = -HALF; dy <= HALF; ++dy)
        for (int dx = -HALF; dx <= HALF; ++dx)
            if (isSolid(int(std::floor(x)) + dx, int(std::floor(y)) + dy) != solid)
                nearest = std::min(nearest, std::hypot(dx, dy) - 0.5);
    return solid ? -nearest : nearest;
}

// Fades over 5 pixels, but only toward sides that the surface crosses. A floor fades at the left
// and right, where x = 2.5 gives 0.5; layout 8 fades at all four sides.
double Wall::fade(double x, double y) const {
    double side = 1e9;
    bool sides = isSolid(0, 0) != isSolid(0, height() - 1) ||
                 isSolid(width() - 1, 0) != isSolid(width() - 1, height() - 1);
    bool ends = isSolid(0, 0) != isSolid(width() - 1, 0) ||
                isSolid(0, height() - 1) != isSolid(width() - 1, height() - 1);
    if (sides) side = std::min({side, x, width() - x});
    if (ends) side = std::min({side, y, height() - y});
    return std::clamp(side / 5, 0.0, 1.0);
}

std::vector<Wall::Root> Wall::roots(double every, int seed) const {
    std::vector<Root> found;
    // Adds a root, at random, where a solid pixel meets an open one.
    auto side = [&](int x, int y, int dx, int dy, double angle) {
        if (!isSolid(x, y) || isSolid(x + dx, y + dy)) return;
        double chance = grain(x * 3 + dx, y * 3 + dy, seed);
        // Keeps one place in `every` and stretches its number back to 0 to 1: with every = 3, 0.2
        // is kept as 0.6 and 0.4 is dropped.
        if (chance * every < 1 && fade(x, y) > 0.5)
            found.push_back({x + 0.5 + dx * 0.5, y + 0.5 + dy * 0.5, angle, chance * every});
    };
    for (int y = 0; y < height(); ++y)
        for (int x = 0; x < width(); ++x) {
            side(x, y, 1, 0, 0);
            side(x, y, 0, 1, 1.5708);
            side(x, y, -1, 0, 3.1416);
            side(x, y, 0, -1, -1.5708);
        }
    return found;
}

void moss(Drawing& d, const Wall& wall, Material material, double deep, double high, double bright,
          int seed) {
    for (int y = 0; y < d.height; ++y)
        for (int x = 0; x < d.width; ++x) {
            double ragged = (noise(x / 3.0, y / 3.0, seed) - 0.5) * 5 + (grain(x, y, seed) - 0.5) * 2;
            double away = wall.out(x + 0.5, y + 0.5) + ragged, fade = wall.fade(x + 0.5, y + 0.5);
            if (away > high * fade || away < -deep * fade) continue;
            // Brighter where the surface faces the upper left.
            double lit = wall.out(x - 1.0, y - 1.5) - wall.out(x + 2.0, y + 2.5);
            d.shade(x, y, material, bright + 0.035 * lit + 0.2 * (away + deep) / (deep + high) - 0.12, 0.8);
        }
}

// Walks in steps of half a pixel and turns by `bend` radians in all. The tone climbs from tone - 1
// to tone + 1 toward the tip. With width 0 the inner loop still runs once, which gives a line one
// pixel thick.
Vec3 blade(Drawing& d, Wall::Root root, double length, double bend, double width, Material material,
           int tone) {
    double x = root.x, y = root.y, angle = root.angle;
    for (double s = 0; s < length; s += 0.5) {
        double share = s / length, half = width * (1 - share) / 2;
        int here = tone + int(share * 2.6) - 1;
        for (double side = -half; side <= half + 0.01; side += 0.5)
            d.dot(int(std::floor(x - std::sin(angle) * side)), int(std::floor(y + std::cos(angle) * side)),
                  material, here + (side * std::sin(angle) > 0.2 ? 1 : 0));
        x += std::cos(angle) * 0.5, y += std::sin(angle) * 0.5;
        angle += bend * 0.5 / length;
    }
    return {x, y};
}

// The seed depends on the shape and the variant, so each variant differs: {{12}} gives (100 + 31 +
// 12) * 17 = 2431 for the first and 2432 for the second.
void decoration(Album& album, const char* name, Wall::Columns columns, int variants, Plant plant) {
    Wall wall(std::move(columns));
    album.sheet(name, wall.width(), wall.height()).grid(variants, 1, [=](Drawing& d, int column, int) {
        plant(d, wall,
              int(wall.columns.size() * 100 + wall.columns[0].size() * 31 + size_t(wall.columns[0][0])) * 17 +
                  column);
    });
}
