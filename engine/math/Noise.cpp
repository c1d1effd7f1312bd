#include "engine/math/Noise.h"
#include "engine/math/Hash.h"
#include "engine/math/Random.h"

#pragma STDC FP_CONTRACT OFF // fused operations round differently, so machines would get different results

namespace {
// Simplex noise: cells are squares, skewed so that each half is an equilateral triangle.
constexpr double SKEW = 0.36602540378443864676;   // (sqrt 3 - 1) / 2
constexpr double UNSKEW = 0.21132486540518711775; // (3 - sqrt 3) / 6
constexpr double LARGEST_SUM = 0.0100802048;      // the most to which three corners can add up

// What a triangle's corner adds to the noise at a point (x, y) from it: a slope in a random direction, which
// fades with the distance.
double corner(uint64_t seed, Vec2i cell, double x, double y) {
    double near = 0.5 - x * x - y * y;
    if (!(near > 0)) return 0;
    // Cosine and sine of 22.5 degrees.
    constexpr double C = 0.92387953251128675613, S = 0.38268343236508977173;
    constexpr double TILTS[8][2] = {{C, S}, {S, C}, {-S, C}, {-C, S}, {-C, -S}, {-S, -C}, {S, -C}, {C, -S}};
    const double* tilt = TILTS[scrambled(seed ^ hashOf(cell)) >> 61];
    return near * near * near * near * (tilt[0] * x + tilt[1] * y);
}

double hills(uint64_t seed, double x, double y) {
    if (!(std::fabs(x) + std::fabs(y) < 1e9)) return 0; // cell numbers would overflow
    double lean = (x + y) * SKEW;
    Vec2i cell(cut(std::floor(x + lean)), cut(std::floor(y + lean)));
    double upright = (double(cell.x) + cell.y) * UNSKEW;
    double dx = x - cell.x + upright, dy = y - cell.y + upright;
    Vec2i side = dx > dy ? Vec2i(1, 0) : Vec2i(0, 1); // leads to the middle corner of the triangle
    double sum = corner(seed, cell, dx, dy) +
                 corner(seed, cell + side, dx - side.x + UNSKEW, dy - side.y + UNSKEW) +
                 corner(seed, cell + Vec2i::ONE, dx - 1 + 2 * UNSKEW, dy - 1 + 2 * UNSKEW);
    return sum / LARGEST_SUM;
}
} // namespace

double Noise::at(double x, double y) const {
    uint64_t seed = this->seed ^ otherDice();
    double sum = 0, height = 1, heights = 0, scale = frequency;
    for (int i = 0; i < octaves; ++i) {
        sum += height * hills(seed + i, x * scale, y * scale);
        heights += std::fabs(height);
        height *= gain;
        scale *= lacunarity;
    }
    return heights > 0 ? sum / heights : 0;
}
