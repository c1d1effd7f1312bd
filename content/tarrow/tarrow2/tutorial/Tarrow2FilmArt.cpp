// Where the sphere shooter's films play: a cave, and the blocks of rock in it.
#include "art/Album.h"

namespace {
constexpr int WIDTH = 160, HEIGHT = 90, ROOF = 12, FLOOR = 78;

Pixel rock(int x, int y, int light) {
    return pixel(ROCK, noise(x / 5.0, y / 4.0, 5) > 0.58 ? light + 1 : light);
}
void cave(Drawing& d, bool hasShaft) {
    d.fill([=](int x, int y) {
        // The shaft covers columns 65 to 95 from the top row down to the floor, so it also cuts
        // through the roof line. The pixel (80, 12) is open with a shaft and a roof edge without
        // one.
        bool isShaft = hasShaft && x > 64 && x < 96 && y < FLOOR;
        if (isShaft || (y > ROOF && y < FLOOR)) return pixel(ROCK, 0);
        bool isEdge = y == ROOF || y == FLOOR || (hasShaft && y < ROOF && (x == 64 || x == 96));
        return isEdge ? pixel(ROCK, 6) : rock(x, y, 3);
    });
}

const Recipe RECIPE([](Album& album) {
    album.sheet("film_cave", WIDTH, HEIGHT).animation("default", 1).draw([](Drawing& d, double) {
        cave(d, false);
    });
    album.sheet("film_shaft", WIDTH, HEIGHT).animation("default", 1).draw([](Drawing& d, double) {
        cave(d, true);
    });
    album.sheet("film_block", 22, 22).animation("default", 1).draw([](Drawing& d, double) {
        d.fill([](int x, int y) {
            bool isEdge = x == 0 || y == 0 || x == 21 || y == 21;
            // The top and left sides win at shared corners: (21, 0) and (0, 21) get 6, while (21,
            // 21) gets 1.
            return isEdge ? pixel(ROCK, x == 0 || y == 0 ? 6 : 1) : rock(x, y, 4);
        });
    });
});
} // namespace
