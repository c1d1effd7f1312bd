// Links of the rings around the tesla's crystal. Stronger weapons have heavier ones.
#include "art/Album.h"

namespace {
constexpr Material LINKS[] = {PIPE, BRASS, STEEL, COBALT, LAMP};

const Recipe RECIPE([](Album& album) {
    for (int stage = 0; stage < 5; ++stage)
        album.picture("kolv4_ring_speed_" + std::to_string(stage), 8, 9, [=](Drawing& d) {
            double high = 1 + stage * 0.25;
            d.slab({{0.5, 4.5 - high}, {7.5, 4.5 - high}, {7.5, 4.5 + high}, {0.5, 4.5 + high}}, 2, 0.8,
                   {LINKS[stage], 0.05 + stage * 0.02, 0.6}, {0, -0.3, 1});
            // Whole-number division gives one dot for stages 0 and 1, two for 2 and 3, and three
            // for 4, where stage / 4 moves them up a pixel to stay centred.
            for (int i = 0; i <= stage / 2; ++i) d.dot(3 + i % 2, 4 + (i - stage / 4), ENERGY, 7);
        });
    for (int stage = 0; stage < 3; ++stage)
        album.picture("kolv4_ring_perfect_timing_" + std::to_string(stage), 7, 7, [=](Drawing& d) {
            double high = 1.1 + stage * 0.9;
            d.slab({{0.5, 3.6 - high}, {6.5, 3.6 - high}, {6.5, 3.6 + high}, {0.5, 3.6 + high}}, 2, 0.6,
                   {LAMP, 0.05 + stage * 0.06, 0.5}, {0, -0.3, 1});
        });
});
} // namespace
