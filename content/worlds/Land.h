// What the landscapes have in common. Each layer closes on itself in x, so that it can be laid side by side
// as far as a view reaches, and all have their light from the upper left.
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

// The short way round from a place.
inline double from(double place, double x) { return std::remainder(x - place, double(WIDTH)); }

// Light from 0 to 1 over the tones between outline and glint.
inline Pixel lit(Material material, double light, int x, int y) {
    return pixel(material, 1 + int(std::clamp(light + weave(x, y) * 0.07, 0.0, 0.99) * 6));
}

// What stands in a row: the same on every machine, none in step with its neighbour.
struct Stand {
    double x, size; // size from 0 to 1
    int number;
};
inline std::vector<Stand> row(int count, int seed, double loose = 0.7) {
    std::vector<Stand> all;
    for (int i = 0; i < count; ++i)
        all.push_back({(i + 0.5 + (grain(i, 1, seed) - 0.5) * loose) * WIDTH / count, grain(i, 2, seed), i});
    std::ranges::sort(all, {}, &Stand::size); // the small ones in front, so that none is hidden
    return all;
}

// The upper edge of clouds that the wind has heaped on a line.
inline double heaped(const std::vector<Stand>& puffs, double low, double high, double x, double line) {
    double edge = line;
    for (const Stand& puff : puffs) {
        double size = low + puff.size * (high - low), u = from(puff.x, x) / size;
        if (std::abs(u) < 1) edge = std::min(edge, line - size * 0.62 * std::sqrt(1 - u * u));
    }
    return edge;
}

// Where the fight takes place: a worn edge with what grows on it, and the soil that hangs together below.
struct Soil {
    Material cover, earth;
    int bright;        // the cover's tone on top
    double grows;      // how much stands up from it
    double deep;       // how far it reaches down
    double stones = 1; // how many lie in the soil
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
    return lit(soil.earth, light * (1 - deep * deep), x, y); // it passes into the dark below
}

// One layer, pixel by pixel.
inline void layer(Album& album, const std::string& name, int height,
                  const std::function<Pixel(int x, int y)>& paint) {
    album.picture(name, WIDTH, height, [=](Drawing& d) { d.fill(paint); });
}
} // namespace land
