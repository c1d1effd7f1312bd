/*
 * Scatters balls and capsules of rock along the lower and upper edges of a picture, with places,
 * sizes and brightness varied by grain and the seed.
 */
#include "content/caves/CaveArt.h"
#include <cmath>

void rubble(Drawing& d, int seed, double height) {
    for (int i = 0; i < d.width / 4; ++i) {
        double x = grain(i, 1, seed) * d.width, side = std::fabs(x / d.width * 2 - 1);
        // side is 0 in the middle and 1 at either edge, so with a height of 5 a stone at the edge
        // gains 2.25.
        double size = 1.2 + grain(i, 2, seed) * 1.2 + side * side * height * 0.45;
        d.ball({x, d.height - 0.5 - size, -6 + grain(i, 3, seed) * 3}, {size * 1.4, size, size},
               {ROCK, 0.02 + 0.2 * grain(i, 4, seed)});
    }
}
void hangingRock(Drawing& d, int seed, double depth) {
    for (int i = 0; i < d.width / 7; ++i) {
        double x = (i + grain(i, 1, seed)) * 7, side = std::fabs(x / d.width * 2 - 1),
               bright = 0.02 + 0.14 * grain(i, 4, seed);
        double size = 3 + 3 * grain(i, 2, seed) + 2.5 * side * side;
        d.ball({x, -1, -7}, {size * 1.3, size, 4}, {ROCK, bright});
        // Lumps below this threshold stay as they are; the others also get a tooth that tapers
        // from 2.6 to 0.6.
        if (grain(i, 5, seed) < 0.6) continue;
        double length = depth * (0.7 + 0.9 * grain(i, 3, seed));
        d.capsule({x, 0, -6}, {x + grain(i, 6, seed) - 0.5, length, -6}, 2.6, 0.6, {ROCK, bright});
    }
}
