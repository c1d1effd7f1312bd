// Pictures of the furniture in the hall.
#include "art/Album.h"

namespace {
// Gives an album small named pictures, each with its width, its height and a function that draws
// it from simple shapes. `crate` serves the picture that needs three of them; a crate is 0.8 times
// as high as its `size`.
void crate(Drawing& d, double x, double y, double size, Material wood) {
    d.slab({{x, y}, {x + size, y}, {x + size, y + size * 0.8}, {x, y + size * 0.8}}, 0, 1, {wood, 0.02});
    d.slab({{x + 1.5, y + 1.5},
            {x + size - 1.5, y + 1.5},
            {x + size - 1.5, y + size * 0.8 - 1.5},
            {x + 1.5, y + size * 0.8 - 1.5}},
           1, 0.4, {wood, -0.1});
    d.capsule({x + 2, y + 2, 2}, {x + size - 2, y + size * 0.8 - 2, 2}, 0.9, 0.9, {wood, 0.08});
    for (double corner : {x + 0.8, x + size - 0.8}) d.dot(int(corner), int(y + 1), BRASS, 6);
}

const Recipe RECIPE([](Album& album) {
    album.picture("crates", 40, 28, [](Drawing& d) {
        // The first two span y from 14 to 27.6 (14 + 17 * 0.8), which just fits the height of 28.
        // The third ends at 13.8, just before they begin.
        crate(d, 2, 14, 17, BARK), crate(d, 20, 14, 17, BARK), crate(d, 11, 1, 16, BARK);
    });
    album.picture("spark", 9, 9, [](Drawing& d) {
        d.stamp(0, 0, LAMP,
                {"....5....", "....6....", "....7....", "...777...", "567777765", "...777...", "....7....",
                 "....6....", "....5...."});
    });
    album.picture("barrel", 18, 22, [](Drawing& d) {
        d.capsule({9, 5, 0}, {9, 17, 0}, 6.4, 6.4, {BARK, 0.04});
        for (double y : {6.0, 15.0}) d.capsule({3.4, y, 6}, {14.6, y, 6}, 0.9, 0.9, {STEEL, 0.08, 0.4});
        d.ball({9, 3.6, 4}, {5.6, 1.8, 2}, {WINDOW, 0.05, 0.6});
    });
});
} // namespace
