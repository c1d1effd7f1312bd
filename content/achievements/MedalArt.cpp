// A medal on a ribbon, with a dark middle for the achievement's picture; and hills, the picture for a land.
#include "art/Album.h"
#include <cmath>

namespace {
constexpr int WIDTH = 60, HEIGHT = 72;
constexpr double X = 30, Y = 49, RADIUS = 21;

void medal(Drawing& d) {
    d.slab({{18, -4}, {42, -4}, {39, 30}, {21, 30}}, -8, 1, {CLOTH, 0, 0.1});
    for (int y = 0; y < 30; ++y)
        for (int x : {24, 25, 34, 35}) d.dot(x, y, TEXT, y < 26 ? 5 : 3);
    // The 16 teeth sit with their centres on the rim, 22.5 degrees apart. The disc is drawn after
    // them with the same radius, so their outer halves stick out.
    for (int tooth = 0; tooth < 16; ++tooth) { // around the edge
        double angle = tooth * 6.2832 / 16;
        d.ball({X + std::cos(angle) * RADIUS, Y + std::sin(angle) * RADIUS, 0}, {2.6, 2.6, 2},
               {BRASS, 0.05, 0.7});
    }
    d.ball({X, Y, 0}, {RADIUS, RADIUS, 5}, {BRASS, 0.05, 0.6});
    // Measures from the middle of each pixel. Within 16.3 of the centre the disc becomes dark, and
    // from there to 17.5 a thin ring of brass remains around it.
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < WIDTH; ++x)
            if (double far = std::hypot(x + 0.5 - X, y + 0.5 - Y); far < RADIUS - 3.5)
                d.dot(x, y, far > RADIUS - 4.7 ? BRASS : PANEL, far > RADIUS - 4.7 ? 1 : 3);
}

void land(Drawing& d) {
    d.ball({22, 9, -6}, {5, 5, 3}, {SAND, 0.2, 0.5});
    // The limit of 28 is for the two shapes that follow, and the last line lifts it again.
    d.bottom = 28;
    d.ball({9, 30, -2}, {11, 17, 5}, {ROCK, 0.05});
    d.ball({22, 32, 2}, {12, 15, 5}, {LEAF, 0.05});
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    album.picture("medal", WIDTH, HEIGHT, medal);
    album.picture("land", 32, 32, land);
});
} // namespace
