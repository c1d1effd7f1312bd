// Shared drawing code for landscapes. The left and right edges of each layer match, so that it can be
// repeated over the width of a view. The light comes from the upper left.
#pragma once
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace land {
inline constexpr int WIDTH = 1280;

inline double wave(double x, double y, int count, double high, int seed) {
    return noise(x * count / WIDTH, y / high, seed, count);
}
inline double wave(double x, int count, int seed) { return noise(x * count / WIDTH, seed, seed, count); }

// The distance from `place` to `x`, by the shorter way in a repeated layer. Negative is to the left.
inline double from(double place, double x) { return std::remainder(x - place, double(WIDTH)); }

// A pixel whose tone depends on `light`, from 0 to 1.
inline Pixel lit(Material material, double light, int x, int y) {
    return pixel(material, 1 + int(std::clamp(light + weave(x, y) * 0.07, 0.0, 0.99) * 6));
}

// One thing in a row, such as a tree. Rows are the same on every machine, with irregular distances.
struct Stand {
    double x, size; // size from 0 to 1
    int number;
};
inline std::vector<Stand> row(int count, int seed, double loose = 0.7) {
    std::vector<Stand> all;
    for (int i = 0; i < count; ++i)
        all.push_back({(i + 0.5 + (grain(i, 1, seed) - 0.5) * loose) * WIDTH / count, grain(i, 2, seed), i});
    // Small ones first, as each pixel shows the first one that covers it.
    std::ranges::sort(all, {}, &Stand::size);
    return all;
}

// The y at which a bank of clouds above `line` has its upper edge at `x`.
inline double heaped(const std::vector<Stand>& puffs, double low, double high, double x, double line) {
    double edge = line;
    for (const Stand& puff : puffs) {
        double size = low + puff.size * (high - low), u = from(puff.x, x) / size;
        if (std::abs(u) < 1) edge = std::min(edge, line - size * 0.62 * std::sqrt(1 - u * u));
    }
    return edge;
}

// The ground layer in front: a worn edge with plants, and the soil below.
struct Soil {
    Material cover, earth;
    int bright;        // tone of the upper surface
    double grows;      // how many plants grow on it, and how high
    double deep;       // thickness of the cover in pixels
    double stones = 1; // factor for the number of stones in the soil
};
inline Pixel ground(const Soil& soil, int x, int y) {
    double edge = 7 + wave(x, 40, 81) * 2.5, tuft = wave(x, 120, 82), blade = grain(x, 0, 84);
    if (y < edge) {
        bool grows =
            tuft > 1 - soil.grows && blade > 0.35 && edge - y < (tuft - 0.95 + soil.grows) * 12 * blade + 1;
        return grows ? pixel(soil.cover, soil.bright + (edge - y > 2)) : Pixel{};
    }
    double root = soil.deep * (0.5 + wave(x, 266, 85)) - (tuft < 0.35 ? soil.deep * 0.4 : 0);
    if (y < edge + root) return pixel(soil.cover, soil.bright - (y >= edge + 1) - (y >= edge + root * 0.6));
    double stone = wave(x, y, 186, 6, 86) * soil.stones;
    double deep = (y - edge) / 33, light = 0.60 + (wave(x, y, 80, 6, 87) - 0.5) * 0.3;
    if (stone > 0.7) light += wave(x, y + 1.5, 186, 6, 86) * soil.stones < stone ? -0.1 : 0.24;
    return lit(soil.earth, light * (1 - deep * deep), x, y); // the soil fades into the dark below
}

// Adds one layer to the album, drawn pixel by pixel.
inline void layer(Album& album, const std::string& name, int height,
                  const std::function<Pixel(int x, int y)>& paint) {
    album.picture(name, WIDTH, height, [=](Drawing& d) { d.fill(paint); });
}
} // namespace land
