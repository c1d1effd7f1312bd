// The shredder: two toothed rollers in a hopper, and a chute that glows after each piece.
#include "art/Album.h"
#include "content/hud/NumberArt.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

void roller(Drawing& d, double x, double turn) {
    for (int tooth = 0; tooth < 6; ++tooth) {
        double angle = (tooth + turn) * TURN / 6;
        Vec3 tip{x + std::cos(angle) * 6, 13 + std::sin(angle) * 6, 2};
        d.capsule({x, 13, 2}, tip, 2.2, 0.7, {STEEL, 0.06, 0.6});
    }
    d.ball({x, 13, 4}, {3.6, 3.6, 3}, {STEEL, -0.12, 0.4});
    d.ball({x, 13, 8}, {1.5, 1.5, 1}, {TRIM, 0.1, 0.5});
}

void shredder(Drawing& d, double t) {
    double work = std::sin(t * std::numbers::pi), shake = work > 0.3 ? std::sin(t * TURN * 4) * 0.5 : 0;
    d.slab({{3, 8}, {33, 8}, {29, 22}, {7, 22}}, -12, 0, {RUBBER, -0.25});
    roller(d, 12.2, t), roller(d, 23.8, -t + 0.5);
    for (double side : {-1.0, 1.0}) { // the side walls of the hopper
        double x = 18 + shake;
        d.slab({{x + side * 13, 5}, {x + side * 17, 5}, {x + side * 13, 24}, {x + side * 9, 24}}, 12, 1.4,
               {TRIM, -0.04, 0.3}, {side * 0.5, -0.3, 1});
    }
    d.slab({{7 + shake, 20}, {29 + shake, 20}, {31, 35}, {5, 35}}, 14, 2, {PLATE, -0.12, 0.2}, {0, -0.2, 1});
    d.slab({{12, 24}, {24, 24}, {24, 31}, {12, 31}}, 16, 1, {RUBBER, -0.1});
    for (int bar = 0; bar < 3; ++bar)
        d.capsule({14, 25.8 + bar * 2, 17}, {22, 25.8 + bar * 2, 17}, 0.6, 0.6,
                  {FIRE, -0.34 + work * 0.6, 0, true});
}

const Recipe RECIPE([](Album& album) {
    album.sheet("shredder", 36, 36).animation("running", 10, 20, Once).draw(shredder);
    // Digits and a plus sign in the colour of each ore, with a dark edge to stand out from any background.
    album.sheet("gain", 6, 8).grid(11, 3, [](Drawing& d, int column, int row) {
        constexpr Material ORES[] = {IRON, WATER, SAND};
        char sign = column == 10 ? '+' : char('0' + column);
        for (int x : {0, 1, 2})
            for (int y : {0, 1, 2}) number(d, x, y, sign, RUBBER, 0);
        number(d, 1, 1, sign, ORES[row], 6);
    });
});
} // namespace
