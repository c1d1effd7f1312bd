// A fat cap that glows, on a stump under moss.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <cmath>

namespace {
void stump(Drawing& d) {
    hangingRock(d, 51, 5);
    rubble(d, 52, 4);
    for (double x : {12.0, 36.0}) d.capsule({24, 42, -1}, {x, 46.5, -1}, 4, 1.2, {BARK, -0.02});
    d.capsule({24, 39.5, 0}, {24, 38, 0}, 8, 7.5, {BARK, 0.04, 0.1});
    // Nine balls 2.3 pixels apart, each with a half-width of 2.6, overlap, so the moss forms one
    // strip without gaps.
    for (int i = 0; i < 9; ++i)
        d.ball({15 + i * 2.3, 35 + 1.6 * std::sin(i * 2.1), 6}, {2.6, 2.2, 2},
               {MOSS, 0.02 + 0.1 * grain(i, 1, 3)});
    // Small mushrooms, which can't be eaten.
    for (auto [x, size] : {std::pair{7.0, 2.4}, {40.5, 2.9}, {36.5, 1.7}}) {
        // The stem ends just below the centre of the cap, so the cap covers its tip: size 2.4 puts
        // them at y 42.16 and 41.68.
        d.capsule({x, 46, 2}, {x, 46 - size * 1.6, 2}, 0.8, 0.7, {BONE, 0});
        d.ball({x, 46 - size * 1.8, 3}, {size, size * 0.7, 2}, {MUSHROOM, -0.05});
    }
}
void mushroom(Drawing& d, double t) {
    double breath = std::sin(t * 6.283);
    d.capsule({16, 28, 0}, {16, 15, 0}, 4, 3.2, {BONE, 0.04, 0.2});
    // Cuts off the cap's ball below y 17. Whole, it would reach y 28 and cover the stem. The limit
    // holds until it is reset, and the underside drawn next reaches below it.
    d.bottom = 17;
    d.ball({16, 16, 3}, {13.5 + 0.4 * breath, 12 + 0.5 * breath, 10}, {MUSHROOM, 0.1 + 0.05 * breath, 0.6});
    d.bottom = 1e9;
    d.capsule({4, 17, 6}, {28, 17, 6}, 1.3, 1.3, {MUSHROOM, -0.12});
    for (auto [x, y, size] :
         {std::tuple{10.0, 9.5, 1.9}, {18.5, 7.5, 2.4}, {24.0, 12.5, 1.5}, {13.5, 14.0, 1.2}})
        d.ball({x, y, 14}, {size, size * 0.85, 1}, {BEACON, 0.1 + 0.1 * breath, 0, true});
}

const Recipe RECIPE([](Album& album) {
    album.picture("stump", 48, 48, stump);
    album.sheet("mushroom", 32, 30).animation("default", 12, 8).draw(mushroom);
});
} // namespace
