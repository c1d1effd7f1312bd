// The digits and signs of the score, the engines that carry a Kolv away, and small lumps of ore.
#include "art/Album.h"
#include "content/map/tile/OreArt.h"
#include <cmath>

namespace {
// The strokes of each digit, one bit for each: clockwise from the top, and last the one in the middle.
constexpr uint8_t STROKES[] = {0b0111111, 0b0000110, 0b1011011, 0b1001111, 0b1100110,
                               0b1101101, 0b1111101, 0b0000111, 0b1111111, 0b1101111};
constexpr double LEFT = 2, RIGHT = 5.6, TOP = 2, MIDDLE = 5.9, FOOT = 9.8;

void stroke(Drawing& d, Vec3 from, Vec3 to) { d.capsule(from, to, 1.1, 1.1, {BRASS, 0.16, 0.6}); }
void digit(Drawing& d, int number) {
    const Vec3 ends[7][2] = {{{LEFT, TOP}, {RIGHT, TOP}},      {{RIGHT, TOP}, {RIGHT, MIDDLE}},
                             {{RIGHT, MIDDLE}, {RIGHT, FOOT}}, {{LEFT, FOOT}, {RIGHT, FOOT}},
                             {{LEFT, MIDDLE}, {LEFT, FOOT}},   {{LEFT, TOP}, {LEFT, MIDDLE}},
                             {{LEFT, MIDDLE}, {RIGHT, MIDDLE}}};
    for (int i = 0; i < 7; ++i)
        if (STROKES[number] >> i & 1) stroke(d, ends[i][0], ends[i][1]);
}

void engine(Drawing& d, double t) {
    for (double side : {-1.0, 1.0}) {
        double x = 128 + side * 92, flame = 16 + 5 * std::sin(t * 6.283 * 2 + side);
        for (double y : {8.0, 15.0}) // struts that reach behind the narrowest hull
            d.capsule({x, y, -4}, {128 + side * 50, y, -4}, 1.6, 1.6, {STEEL, -0.08, 0.5});
        d.slab({{x - 7, 4}, {x + 7, 4}, {x + 10, 20}, {x - 10, 20}}, 2, 2, {STEEL, 0, 0.5});
        d.capsule({x - 9, 20, 5}, {x + 9, 20, 5}, 1.6, 1.6, {BRASS, 0.05, 0.5});
        d.capsule({x, 22, 0}, {x, 22 + flame, 0}, 6, 1, {FIRE, 0.02, 0, true});
        d.capsule({x, 22, 4}, {x, 22 + flame * 0.6, 4}, 3, 0.6, {FIRE, 0.34, 0, true});
    }
}

const Recipe RECIPE([](Album& album) {
    album.sheet("digits", 8, 12).grid(13, 1, [](Drawing& d, int column, int) {
        if (column < 10) return digit(d, column);
        if (column == 11) return stroke(d, {2.2, 4}, {5.6, 8}), stroke(d, {5.6, 4}, {2.2, 8});
        stroke(d, {1.8, MIDDLE}, {6, MIDDLE});
        if (column == 10) stroke(d, {3.9, 3.8}, {3.9, 8});
    });
    album.sheet("engine", 256, 44).animation("burn", 6, 14).draw(engine);
    for (auto [name, ore] :
         {std::pair{"mini_iron", Ore::Iron}, {"mini_water", Ore::Water}, {"mini_cobalt", Ore::Sand}})
        album.picture(name, 8, 8, [ore](Drawing& d) { orePiece(d, ore, {4, 4, 0}, 3, 3); });
});
} // namespace
