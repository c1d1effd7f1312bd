// The rock of the mine, with a picture for each hardness. The tiles of a picture fit together, and the large
// seams are the same in all six pictures, so that there is no edge between soft and hard rock. Hard rock is
// made darker later, by the shader.
#include "art/Album.h"
#include <array>
#include <cmath>

namespace {
constexpr int TILE = 24, TILES = 8, PERIOD = TILE * TILES;

struct Face {
    double seam; // distance to the nearest seam between faces
    double lean; // how much light the face gets, 0 to 1
};

// The face of broken rock to which a pixel belongs: the one with the nearest of several scattered centres.
// The pattern repeats at the picture's edges.
Face face(double x, double y, int count, int seed) {
    double cell = double(PERIOD) / count, first = 1e9, second = 1e9;
    Face found{};
    for (int j = -1; j <= 1; ++j)
        for (int i = -1; i <= 1; ++i) {
            int gx = int(std::floor(x / cell)) + i, gy = int(std::floor(y / cell)) + j;
            int wx = ((gx % count) + count) % count, wy = ((gy % count) + count) % count;
            double px = (gx + 0.15 + 0.7 * grain(wx, wy, seed)) * cell,
                   py = (gy + 0.15 + 0.7 * grain(wx, wy, seed + 1)) * cell;
            double distance = std::hypot(px - x, (py - y) * 1.25); // makes faces wider than high
            if (distance < first) {
                second = first, first = distance;
                double tilt = ((x - px) * (grain(wx, wy, seed + 2) - 0.8) + (y - py) * -0.9) / cell;
                found.lean = 0.5 + (grain(wx, wy, seed + 3) - 0.5) * 0.7 + tilt * 0.35;
            } else {
                second = std::min(second, distance);
            }
        }
    found.seam = second - first;
    return found;
}

Pixel rock(int x, int y, int hardness) {
    double bend = PERIOD / 12.0;
    double wx = x + (noise(x / bend, y / bend, 1, 12, 12) - 0.5) * 9;
    double wy = y + (noise(x / bend, y / bend, 2, 12, 12) - 0.5) * 9;
    Face large = face(wx, wy, 8, 10), small = face(wx, wy, 17, 20);
    double fine = 1 - hardness / 4.0; // how visible the small cracks are
    double light = 0.46 + (large.lean - 0.5) * (0.26 + hardness * 0.03);
    if (fine > 0) light += (small.lean - 0.5) * 0.2 * fine - (small.seam < 1.3 ? 0.13 * fine : 0);
    if (large.seam < 1.7 + hardness * 0.18)
        light -= 0.26;
    else if (large.seam < 3.6 && large.lean > 0.5)
        light += 0.09 + (hardness == 5 ? 0.2 : 0); // lit faces have bright edges
    int tone = 1 + int(std::clamp(light + weave(x, y) * 0.06, 0.0, 0.99) * 6);
    return pixel(ROCK, std::min(tone, 6));
}

const Recipe RECIPE([](Album& album) {
    for (int hardness = 0; hardness < 6; ++hardness)
        album.sheet("rock" + std::to_string(hardness), TILE, TILE)
            .grid(TILES, TILES, [=](Drawing& d, int column, int row) {
                d.fill([=](int x, int y) { return rock(column * TILE + x, row * TILE + y, hardness); });
            });
});
} // namespace
