// The far walls of caves, one for each size.
#include "art/Album.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr int CELL = 24, MARGIN = 24; // MARGIN: as far as the wall moves with the camera

// Layers of stone that recede into the dark, with a glint here and there. It fades toward its rim.
void farWall(Drawing& d) {
    int seed = d.width * 7 + d.height;
    d.fill([&](int x, int y) {
        double u = (x + 0.5) / d.width * 2 - 1, v = (y + 0.5) / d.height * 2 - 1;
        double edge = std::pow(std::pow(std::fabs(u), 4) + std::pow(std::fabs(v), 4), 0.25);
        edge += (noise(x / 9.0, y / 9.0, seed) - 0.5) * 0.3;
        double there = std::clamp((1 - edge) * 4, 0.0, 1.0);
        double strata = noise(x / 26.0, (y + 9 * noise(x / 18.0, y / 30.0, seed + 1)) / 5.0, seed + 2);
        double deep = std::clamp(1.15 - edge, 0.0, 1.0);
        int tone = int(std::lround(1.4 + 2.6 * strata - 1.2 * deep + 0.6 * weave(x, y)));
        if (grain(x, y, seed + 3) > 0.9965) return pixel(CRYSTAL, 5, int(220 * there));
        return pixel(ROCK, std::clamp(tone, 0, 4), int(255 * there));
    });
}

const Recipe RECIPE([](Album& album) {
    for (auto [wide, high] : {std::pair{2, 2}, {3, 2}, {3, 3}, {4, 3}, {5, 3}})
        album.picture("far" + std::to_string(wide) + "x" + std::to_string(high), wide * CELL + 2 * MARGIN,
                      high * CELL + 2 * MARGIN, farWall);
});
} // namespace
