// Dust and smoke: lobes that drift apart, lit from the upper left, until holes eat them up.
#pragma once
#include "art/Drawing.h"
#include <algorithm>
#include <cmath>
#include <span>

struct Lobe {
    double x, y, radius;
};

// The pixel of a puff. `gone` runs from 0 to 1.
inline Pixel smokeAt(std::span<const Lobe> lobes, double x, double y, double gone, int seed, int darker = 0) {
    double front = 0, light = 0;
    for (const Lobe& lobe : lobes) {
        double u = (x - lobe.x) / lobe.radius, v = (y - lobe.y) / lobe.radius, rest = 1 - u * u - v * v;
        if (rest <= 0) continue;
        double z = std::sqrt(rest);
        if (z * lobe.radius > front) front = z * lobe.radius, light = 0.42 * z - 0.4 * u - 0.62 * v;
    }
    if (front <= 0 || noise(x / 2.6 + 60, y / 2.6 + 60, seed) < gone * 1.5 - 0.5) return {};
    return pixel(SMOKE, std::clamp(int(3.6 + light * 3.2 - gone * 1.4) - darker, 1, 7),
                 int(255 - gone * 170));
}

// One puff in the middle of its picture. It spreads while it dissolves.
inline void smokePuff(Drawing& d, double t, int seed, int darker = 0) {
    constexpr int LOBES = 6;
    constexpr double TURN_PER_LOBE = 2.4; // radians; at this angle lobes never line up
    double reach = std::min(d.width, d.height) / 2.0, spread = 0.24 + 0.3 * std::sqrt(t);
    Lobe lobes[LOBES + 1]{{reach, reach, reach * (0.6 - t * 0.15)}};
    for (int i = 0; i < LOBES; ++i) {
        double far = spread * reach * (0.7 + 0.3 * grain(i, 1, seed)), angle = i * TURN_PER_LOBE + seed;
        lobes[i + 1] = {reach + std::cos(angle) * far, reach + std::sin(angle) * far,
                        reach * (0.26 + 0.16 * grain(i, 2, seed)) * (1 - t * 0.3)};
    }
    d.fill([&](int x, int y) { return smokeAt(lobes, x + 0.5, y + 0.5, t, seed, darker); });
}
