// The cave of the paper dragon: paper, gold and a lantern.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <algorithm>
#include <cmath>

namespace {
void hall(Drawing& d) {
    hangingRock(d, 131, 6);
    rubble(d, 132, 5);
    for (double x : {10.0, 110.0}) { // pillars with golden rings
        d.capsule({x, 10, -1}, {x, 66, -1}, 4, 4, {DANGER, -0.06, 0.2});
        for (double y : {15.0, 38.0, 62.0})
            d.capsule({x - 4.4, y, 4}, {x + 4.4, y, 4}, 1.3, 1.3, {BRASS, 0.12, 0.6});
    }
    for (int i = 0; i < 11; ++i) { // a garland of paper
        // Over the eleven pieces the sine makes one full wave, and x runs from 13 to 107, which
        // spans the gap between the pillars.
        double x = 13 + i * 9.4, y = 9 + 5 * std::sin(i * 0.314 * 2.0);
        d.slab({{x - 3, y}, {x + 3, y}, {x + 2, y + 7}, {x, y + 5}, {x - 2, y + 7}}, 2, 0.6,
               {i % 2 ? DANGER : BRASS, 0.1}, {0, -0.2, 1});
    }
    d.slab({{44, 61}, {76, 61}, {80, 70}, {40, 70}}, 0, 1.5, {DANGER, -0.02, 0.2},
           {0, -0.4, 1}); // where the egg will lie
    d.capsule({43, 62, 5}, {77, 62, 5}, 1.1, 1.1, {BRASS, 0.14, 0.6});
    d.ball({94, 60, 1}, {9, 4, 4}, {BRASS, 0.06, 0.6}); // a bowl for the sand
    d.ball({94, 57.5, 5}, {7, 2, 1}, {RUBBER, -0.1});
}
// A light of 0 draws the unlit lamp in a darker paper colour; anything above 0 switches to a
// glowing one that gets brighter with the value.
void lamp(Drawing& d, double light) {
    d.capsule({14, 0, 0}, {14, 6, 0}, 0.6, 0.6, {ROPE, 0});
    d.ball({14, 15, 2}, {10, 8.5, 8},
           {light > 0 ? LAMP : DANGER, light > 0 ? 0.08 + 0.06 * light : -0.08, 0.2, light > 0});
    // These are the ribs of the paper. Their half widths are 8.5, 4.3, 0.1, 4.3 and 8.5, and each
    // one is only half an ellipse: the left half for negative i, the right half otherwise. The
    // added 0.1 keeps the middle rib from having no width.
    for (int i = -2; i <= 2; ++i)
        d.ring({14, 15, 11}, {std::fabs(i * 4.2) + 0.1, 8.4}, 0.5, {DANGER, 0.02}, i < 0 ? 1.57 : 4.71,
               i < 0 ? 4.71 : 7.85);
    for (double y : {7.0, 23.0}) d.capsule({10, y, 12}, {18, y, 12}, 1.3, 1.3, {BRASS, 0.14, 0.6});
    d.capsule({14, 24, 1}, {14, 30, 1}, 0.8, 0.5, {BRASS, 0.05});
}
// The dragon's body, which hangs in waves behind a head with whiskers.
void dragon(Drawing& d, double t) {
    // i counts from the thin end of the body to the head. Toward the end the balls shrink from 5.6
    // to 1.96 and the swing grows from 2 to 7.2, while the offset of 0.62 per ball makes the wave
    // travel backward from the head.
    for (int i = 13; i >= 0; --i) {
        double x = 46 - i * 3.2, y = 20 + std::sin(t * 6.283 * 3 - i * 0.62) * (2 + i * 0.4),
               size = 5.6 - i * 0.28;
        d.ball({x, y, double(-i)}, {size, size, size}, {i % 3 == 1 ? BRASS : DANGER, 0.08, 0.3});
        d.capsule({x, y - size, double(-i)}, {x - 2, y - size - 2.4, double(-i)}, 0.9, 0.4,
                  {BRASS, 0.18, 0.4});
    }
    // This is the height of ball 0 in the loop above. Both formulas must stay alike, or the head
    // comes off the body.
    double y = 20 + std::sin(t * 6.283 * 3) * 2;
    d.ball({51, y, 8}, {7, 6, 6}, {DANGER, 0.14, 0.4});
    d.ball({57, y + 2, 9}, {4, 3, 3}, {BRASS, 0.14, 0.5});
    d.ball({52, y - 2, 14}, {1.8, 1.8, 1}, {BEACON, 0.3, 0, true});
    for (double side : {-1.0, 1.0}) {
        d.capsule({48, y - 5, 6}, {44 + side, y - 11 + side, 6}, 1, 0.5, {BONE, 0.1});
        d.capsule({58, y + 2, 12}, {62, y + 2 + side * 5, 12}, 0.5, 0.3, {BRASS, 0.2});
    }
}
void tail(Drawing& d, double t) { // all of the dragon that is visible before it wakes
    for (int i = 9; i >= 0; --i) {
        // The tail keeps its curve, as only the small term with t moves it, by half a pixel up or
        // down. It gets thicker with i, from 1.6 to 4.57.
        double x = 8 + i * 2.9, y = 22 - std::sin(i * 0.5) * 8 + 0.5 * std::sin(t * 6.283 + i);
        d.ball({x, y, double(i)}, {1.6 + i * 0.33, 1.6 + i * 0.33, 3},
               {i % 3 == 1 ? BRASS : DANGER, 0.02, 0.3});
    }
}

const Recipe RECIPE([](Album& album) {
    album.picture("hall", 120, 72, hall);
    album.sheet("lamp", 28, 32)
        .animation("dark", 1)
        .draw([](Drawing& d, double) { lamp(d, 0); })
        .animation("lit", 8, 8)
        .draw([](Drawing& d, double t) { lamp(d, 1 + std::sin(t * 6.283)); });
    // The dragon makes three full waves in one run of this animation, which doesn't repeat.
    album.sheet("dragon", 66, 40).animation("fly", 60, 12, Once).draw(dragon);
    album.sheet("tail", 42, 30).animation("default", 10, 6).draw(tail);
});
} // namespace
