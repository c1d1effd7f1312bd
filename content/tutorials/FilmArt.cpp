// Where the small films of the introductions play: an evening sky over bare ground.
#include "art/Album.h"

namespace {
constexpr int WIDTH = 160, HEIGHT = 90, GROUND = 80;

const Recipe RECIPE([](Album& album) {
    album.sheet("film_field", WIDTH, HEIGHT).animation("default", 1).draw([](Drawing& d, double) {
        d.fill([](int x, int y) {
            if (y > GROUND)
                return pixel(EARTH, y == GROUND + 1 ? 6 : noise(x / 5.0, y / 3.0, 3) > 0.6 ? 4 : 3);
            bool dithered = (x + y) % 2 == 0;
            return pixel(SKY, std::min(6, 2 + (y + (dithered ? 8 : 0)) / 20));
        });
    });
    album.sheet("film_charge", 40, 4).animation("default", 1).draw([](Drawing& d, double) {
        d.fill([](int, int y) { return pixel(FIRE, y == 0 ? 7 : 5); });
    });
});
} // namespace
