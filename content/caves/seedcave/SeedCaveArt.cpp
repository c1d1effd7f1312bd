// A shaft of light, a mossy stone, and the acorn that lies on it.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <algorithm>
#include <cmath>

namespace {
void shrine(Drawing& d) {
    hangingRock(d, 61, 8);
    rubble(d, 62, 6);
    d.ball({36, 43.5, -1}, {15, 4, 6}, {ROCK, 0.12, 0.2});
    // The height follows the stone's curve: y 41.5 in the middle, at i = 5, and 44.5 at both ends.
    for (int i = 0; i < 11; ++i)
        d.ball({24 + i * 2.4, 41.5 + std::fabs(i - 5) * 0.6, 5}, {2.4, 1.8, 2},
               {MOSS, 0.04 + 0.1 * grain(i, 1, 4)});
    for (int i = 0; i < 8; ++i) { // leaves that stretch toward the light
        // An angle of -1.57 points straight up. The leaf at x 20 is turned by 0.48 and leans
        // right, the one at x 51.5 by -0.47 and leans left.
        double x = 20 + i * 4.5, turn = -1.57 + (36 - x) * 0.03;
        d.capsule({x, 45, 1}, {x + std::cos(turn) * 6, 45 + std::sin(turn) * 6, 2}, 1, 0.5, {LEAF, 0.05});
    }
}
void shaft(Drawing& d, double t) {
    d.fill([&](int x, int y) {
        double middle = 21 + (y - 22) * 0.12, half = 5 + y * 0.19, off = std::fabs(x - middle) / half;
        if (off > 1) return Pixel{};
        double ray = 0.6 + 0.4 * noise(x / 3.0 + 2 * std::sin(t * 6.283), 0.5, 9);
        // The row shifts with t, so the motes climb. The remainder brings them in again at the
        // bottom, and after all 44 rows the loop closes.
        bool mote = grain(x, (y + int(t * 44)) % 44, 5) > 0.988;
        return pixel(BEACON, mote ? 7 : 5,
                     int((mote ? 190 : 62) * ray * (1 - off * off) * std::min(1.0, y / 6.0)));
    });
}
void acorn(Drawing& d, double t) {
    double glow = 0.5 + 0.5 * std::sin(t * 6.283);
    d.ball({10, 12, 2}, {5, 6, 5}, {ROCK, 0.32, 0.7});
    d.ball({10, 17.5, 1}, {1.2, 1.6, 1}, {ROCK, 0.2});
    // Only the upper half of the cap is drawn, so that the nut shows below it.
    d.bottom = 9;
    d.ball({10, 9, 4}, {6.3, 4.8, 6}, {MOSS, 0.12, 0.2});
    d.bottom = 1e9;
    d.capsule({10, 5, 3}, {11.5, 1.8, 3}, 0.9, 0.7, {BARK, 0.15});
    // Rows 12 and 15 are divisible by 3 and move one pixel to the right, which makes the glowing
    // line crooked.
    for (int y = 11; y < 16; ++y) d.dot(10 + (y % 3 == 0), y, CRYSTAL, 4 + int(3 * glow));
}

const Recipe RECIPE([](Album& album) {
    album.picture("shrine", 72, 48, shrine);
    album.sheet("shaft", 44, 44).animation("default", 11, 6).draw(shaft);
    album.sheet("acorn", 20, 20).animation("default", 8, 6).draw(acorn);
});
} // namespace
