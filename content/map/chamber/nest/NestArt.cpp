// A nest: a hollow lined with twigs and down, with an egg in it.
#include "art/Album.h"
#include <cmath>

namespace {
// Only the egg depends on t. Stones and twigs take their variety from grain() with their index and
// fixed numbers, so they do not move with the animation.
void nest(Drawing& d, bool hasEgg, double t) {
    for (int i = 0; i < 14; ++i) { // stones around the hollow
        // 14 steps of 0.4488 make 6.283, a full turn, so the ring of stones closes.
        double angle = i * 0.4488 + grain(i, 0, 3) * 0.2, size = 4 + 2 * grain(i, 1, 3);
        d.ball({24 + std::cos(angle) * 18.5, 24 + std::sin(angle) * 17.5, -8}, {size, size * 0.85, 4},
               {ROCK, 0.02 + 0.1 * grain(i, 2, 3)});
    }
    d.ball({24, 24, -4}, {17.5, 16.5, 1}, {EARTH, -0.55});
    d.ball({24, 26, -3}, {14, 12.5, 1}, {EARTH, -0.68});
    if (hasEgg) {
        // One full wave while t goes from 0 to 1, so the loop joins without a jump. The egg's half
        // height swings between 7.95 and 8.45.
        double breath = 0.25 * std::sin(t * 6.28);
        d.ball({24, 29, 6}, {6.2, 8.2 + breath, 6}, {BONE, 0.06, 0.5});
        for (auto [x, y] : {std::pair{21, 25}, {26, 27}, {23, 31}, {27, 23}, {20, 30}})
            d.ball({double(x), double(y), 12}, {1, 1, 1}, {BEACON, 0.05});
    }
    for (int i = 0; i < 40; ++i) { // twigs; the front ones lie in front of the egg
        // The twigs follow a curve: in the middle, where side is 0, y is 4.5 greater than at the
        // ends, where side is 1 or -1.
        double along = grain(i, 1, 5), side = along * 2 - 1, x = 24 + side * 16;
        double y = 35.5 + (1 - side * side) * 4.5 - grain(i, 2, 5) * 5,
               lean = side * 0.5 + (grain(i, 3, 5) - 0.5) * 0.7;
        double half = 3 + 3 * grain(i, 4, 5);
        // The height grows with the index, from 8 for the first twig to 13.85 for the last.
        d.capsule({x - half * std::cos(lean), y + half * std::sin(lean) * -1, 8 + i * 0.15},
                  {x + half * std::cos(lean), y + half * std::sin(lean), 8 + i * 0.15}, 0.9, 0.7,
                  {i % 4 ? BARK : ROPE, 0.08 + 0.12 * grain(i, 5, 5)});
    }
    for (auto [x, y] : {std::pair{12, 34}, {32, 35}, {hasEgg ? 16 : 23, 37}})
        d.stamp(x, y, BONE, {".67.", "5665", ".54."}); // down feathers
}

const Recipe RECIPE([](Album& album) {
    album.sheet("nest", 48, 48)
        .animation("egged", 6, 5)
        .draw([](Drawing& d, double t) { nest(d, true, t); })
        .animation("empty", 1)
        .draw([](Drawing& d, double) { nest(d, false, 0); });
});
} // namespace
