// A pick that stands in the ground, with a dented helmet over its end.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <cmath>

namespace {
void pick(Drawing& d) {
    hangingRock(d, 41, 5);
    rubble(d, 42, 5);
    d.capsule({26, 44, 0}, {23, 17, 0}, 1.6, 1.4, {BARK, 0.12, 0.2});
    d.capsule({15, 38, 1}, {27, 41.5, 1}, 0.9, 2, {STEEL, 0.05, 0.5}); // the head of the pick, between stones
    d.capsule({27, 41.5, 1}, {36, 45, 1}, 2, 0.8, {STEEL, 0.05, 0.5});
    d.capsule({9, 46, 0}, {13, 43, 0}, 1, 0.8, {CLOTH, 0.05}); // a forgotten rag
}
void helmet(Drawing& d, double t) {
    double flicker = 0.08 * std::sin(t * 6.283) + (std::fabs(t - 0.55) < 0.06 ? -0.2 : 0);
    d.bottom = 17;
    d.ball({13, 17, 0}, {9.5, 9.5, 8}, {BRASS, 0.04, 0.7});
    d.bottom = 1e9;
    d.slab({{2, 16}, {24, 16}, {25.5, 18.5}, {0.5, 18.5}}, 8, 1, {BRASS, 0.12, 0.4}, {0, -0.3, 1});
    d.ball({17, 10, 9}, {1.8, 1.2, 1}, {BRASS, -0.28}); // the dent
    d.ball({8.5, 11.5, 9}, {4, 4, 2}, {STEEL, 0.1, 0.5});
    d.ball({8, 11.5, 12}, {2.8, 2.8, 2}, {LAMP, 0.2 + flicker, 0, true});
}

const Recipe RECIPE([](Album& album) {
    album.picture("pick", 48, 48, pick);
    album.sheet("helmet", 26, 22).animation("default", 12, 8).draw(helmet);
});
} // namespace
