// Backgrounds for the films of the introductions: an evening sky over bare ground, and a cave with blocks of
// rock.
#include "art/Album.h"

namespace {
constexpr int WIDTH = 160, HEIGHT = 90, GROUND = 80;
constexpr int CAVE_ROOF = 12, CAVE_FLOOR = 78;

// Patches where the noise exceeds 0.58 are one shade lighter, which breaks up the plain surface.
Pixel rock(int x, int y, int light) {
    return pixel(ROCK, noise(x / 5.0, y / 4.0, 5) > 0.58 ? light + 1 : light);
}
// The hollow covers rows 13 to 77. A shaft adds columns 65 to 95 from the top down to the floor.
void cave(Drawing& d, bool hasShaft) {
    d.fill([=](int x, int y) {
        bool isShaft = hasShaft && x > 64 && x < 96 && y < CAVE_FLOOR;
        // Tested before the edges, so the bright line of the roof is interrupted where the shaft
        // passes through it.
        if (isShaft || (y > CAVE_ROOF && y < CAVE_FLOOR)) return pixel(ROCK, 0);
        bool isEdge =
            y == CAVE_ROOF || y == CAVE_FLOOR || (hasShaft && y < CAVE_ROOF && (x == 64 || x == 96));
        return isEdge ? pixel(ROCK, 6) : rock(x, y, 3);
    });
}

const Recipe RECIPE([](Album& album) {
    album.sheet("film_field", WIDTH, HEIGHT).animation("default", 1).draw([](Drawing& d, double) {
        d.fill([](int x, int y) {
            if (y > GROUND)
                return pixel(EARTH, y == GROUND + 1 ? 6 : noise(x / 5.0, y / 3.0, 3) > 0.6 ? 4 : 3);
            // Softens the steps between the sky's bands of 20 rows. Every second pixel changes 8
            // rows early: at y 12 it already has shade 3, while its neighbour keeps 2 until y 20.
            bool dithered = (x + y) % 2 == 0;
            return pixel(SKY, std::min(6, 2 + (y + (dithered ? 8 : 0)) / 20));
        });
    });
    album.sheet("film_charge", 40, 4).animation("default", 1).draw([](Drawing& d, double) {
        d.fill([](int, int y) { return pixel(FIRE, y == 0 ? 7 : 5); });
    });
    album.sheet("film_cave", WIDTH, HEIGHT).animation("default", 1).draw([](Drawing& d, double) {
        cave(d, false);
    });
    album.sheet("film_shaft", WIDTH, HEIGHT).animation("default", 1).draw([](Drawing& d, double) {
        cave(d, true);
    });
    album.sheet("film_block", 22, 22).animation("default", 1).draw([](Drawing& d, double) {
        d.fill([](int x, int y) {
            bool isEdge = x == 0 || y == 0 || x == 21 || y == 21;
            // Light comes from the upper left. The top and left edges are tested first, so the
            // corners they share with the dark edges are bright.
            return isEdge ? pixel(ROCK, x == 0 || y == 0 ? 6 : 1) : rock(x, y, 4);
        });
    });
});
} // namespace
