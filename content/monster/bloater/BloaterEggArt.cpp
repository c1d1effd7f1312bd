// One bubble of an egg in all sizes, from a pimple to a full sac with a dark shape that turns in it.
#include "art/Album.h"
#include <cmath>

namespace {
const Recipe RECIPE([](Album& album) {
    album.sheet("egg", 24, 24).animation("default", 19, 10, Once).draw([](Drawing& d, double t) {
        double r = 1.6 + t * 6.4;
        d.ball({12, 12, 0}, {r, r * 1.06, r}, {SLIME, 0.16, 0.7});
        double turn = t * 7; // rotation of the dark shape inside
        if (t > 0.15)
            d.ball({12 + std::cos(turn) * r * 0.25, 12.6 + std::sin(turn) * r * 0.2, r},
                   {r * 0.5, r * 0.42, 1}, {HIDE, -0.06, 0.2}, turn);
    });
    album.picture("egg_eye", 7, 7, [](Drawing& d) {
        d.ball({3.5, 3.5, 0}, {2.4, 2.2, 2}, {BONE, 0.15, 0.3});
        d.ball({3.8, 3.6, 3}, {1.2, 1.3, 1}, {DANGER, -0.1, 0, true});
    });
});
} // namespace
