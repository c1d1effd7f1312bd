// Icons of what a won run can unlock, in addition to those of the loadout, and the back of the cards.
#include "art/Album.h"

namespace {
constexpr int SIZE = 32;

void shaft(Drawing& d) { // a shaft that widens on its way down
    d.slab({{2, 2}, {30, 2}, {30, 30}, {2, 30}}, -6, 1, {ROCK, -0.05, 0.3});
    for (int step = 0; step < 4; ++step) {
        double half = 2.5 + step * 3, top = 2 + step * 7;
        d.slab({{16 - half, top}, {16 + half, top}, {16 + half, top + 7}, {16 - half, top + 7}}, 2, 0,
               {RUBBER, -0.3});
    }
    d.ball({9, 26, 6}, {2.4, 2, 2}, {BRASS, 0.2, 0.6}), d.ball({23, 27, 6}, {2, 1.7, 2}, {ENERGY, 0.2, 0.6});
}

void wrenches(Drawing& d) {
    for (double side : {-1.0, 1.0}) {
        Material metal = side < 0 ? STEEL : BRASS;
        double depth = side * 3;
        d.capsule({16 - side * 9, 26, depth}, {16 + side * 7, 9, depth}, 2, 2, {metal, 0.05, 0.6});
        for (double jaw : {-1.0, 1.0})
            d.capsule({16 + side * 8, 8, depth}, {16 + side * (10.5 + jaw * 2.5), 5.5 + jaw * 2.5, depth},
                      1.8, 1.4, {metal, 0.1, 0.6});
    }
}

void back(Drawing& d) { // riveted metal
    d.slab({{1, 1}, {99, 1}, {99, 129}, {1, 129}}, 0, 1.5, {STEEL, -0.15, 0.4});
    d.slab({{10, 10}, {90, 10}, {90, 120}, {10, 120}}, 3, 1.2, {STEEL, -0.05, 0.4});
    for (double x : {5.5, 94.5})
        for (double y : {5.5, 35.0, 65.0, 95.0, 124.5}) d.ball({x, y, 4}, {1.8, 1.8, 1.5}, {BRASS, 0.1, 0.8});
}

const Recipe RECIPE([](Album& album) {
    album.picture("mapsize", SIZE, SIZE, shaft);
    album.picture("modifier", SIZE, SIZE, wrenches);
    album.picture("back", 100, 130, back);
});
} // namespace
