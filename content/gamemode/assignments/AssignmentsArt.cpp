// The medals for fulfilled assignments, and the fuse that shows the time left.
#include "art/Album.h"
#include <cmath>

namespace {
void ribbon(Drawing& d, double bright) {
    // Draws both tails as mirror images about x = 12. The right one runs from 13 to 19 at the top
    // and from 11.6 to 14.4 at the bottom, so the tails overlap a little there.
    for (double side : {-1.0, 1.0})
        d.slab({{12 + side * 1, 0}, {12 + side * 7, 0}, {12 + side * 2.4, 11}, {12 - side * 0.4, 11}}, side,
               0.6, {WARNING, bright + side * 0.06, 0.2}, {side * 0.3, 0, 1});
}
void medal(Drawing& d) {
    ribbon(d, 0.05);
    d.ball({12, 18, 3}, {8, 8, 2.4}, {BRASS, 0.08, 0.9});
    d.ring({12, 18, 4}, {7, 7, 1}, 1.1, {BRASS, 0.2, 0.9});
    for (int point = 0; point < 5; ++point) {
        // The points are a fifth of a circle apart. The quarter turn taken off puts the first at
        // (12, 14), towards the ribbon.
        double angle = point * 1.2566 - 1.5708;
        d.capsule({12, 18, 6}, {12 + std::cos(angle) * 4, 18 + std::sin(angle) * 4, 6}, 1.3, 0.5,
                  {BONE, 0.2, 0.7});
    }
}

const Recipe RECIPE([](Album& album) {
    album.picture("medal", 24, 28, medal);
    // Has the size and centre of "medal", so the popup can swap the two without a shift.
    album.picture("nomedal", 24, 28, [](Drawing& d) { // the empty place of a medal
        d.ring({12, 18, 0}, {7.4, 7.4, 1}, 0.9, {PANEL, 0.1});
        for (double side : {-1.0, 1.0})
            d.capsule({12 + side * 5, 1, 0}, {12 + side * 1, 10, 0}, 0.6, 0.6, {PANEL, 0.05});
    });
    album.picture("fuse", 120, 4, [](Drawing& d) {
        // The pattern repeats every four pixels, and the second row is shifted by two, which makes
        // the rope look twisted.
        for (int x = 0; x < 120; ++x)
            for (int y = 0; y < 2; ++y) d.dot(x, 1 + y, ROPE, (x + y * 2) % 4 < 2 ? 5 : 3);
    });
    album.picture("bomb", 12, 11, [](Drawing& d) {
        d.ball({5, 6, 0}, {4.4, 4.4, 3}, {RUBBER, 0.05, 0.9});
        d.capsule({8.6, 4.4, 3}, {10, 4.6, 3}, 1.3, 1.3, {STEEL, 0.1, 0.5});
    });
    album.sheet("spark", 7, 8).grid(3, 1, [](Drawing& d, int column, int) {
        d.ball({3.5, 4, 0}, {1.6, 1.6, 1}, {LAMP, 0.36, 0, true});
        for (int ray = 0; ray < 4; ++ray) {
            // Each column turns the rays further and swaps the long ones (3.4) with the short ones
            // (2.4), so the spark flickers when the columns alternate.
            double angle = ray * 1.5708 + column * 0.6, reach = 2.4 + (ray + column) % 2;
            d.capsule({3.5, 4, 0}, {3.5 + std::cos(angle) * reach, 4 + std::sin(angle) * reach, 0}, 0.5, 0.3,
                      {FIRE, 0.3, 0, true});
        }
    });
});
} // namespace
