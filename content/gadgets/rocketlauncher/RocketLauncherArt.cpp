// A steel rack in four widths, and stubby rockets with red noses in three sizes.
#include "art/Album.h"

namespace {
constexpr int WIDTH = 60, HEIGHT = 44;

// `size` runs from 0 to 2. A bigger rocket grows mostly upward: its top climbs from 7 to 4, while
// its foot sinks just from 18 to 19, so all three stay within cells of 14 by 22.
void rocket(Drawing& d, int size) {
    double middle = d.width / 2.0, wide = 2 + size * 0.6, top = 7 - size * 1.5, foot = 18 + size * 0.5;
    for (double side : {-1.0, 1.0})
        d.slab({{middle, foot - 5}, {middle + side * (wide + 2.4), foot + 1}, {middle, foot + 1}}, 0, 0.5,
               {BRASS, 0, 0.4});
    d.capsule({middle, top + 3, 3}, {middle, foot - 1, 3}, wide, wide, {STEEL, 0.12, 0.6});
    d.capsule({middle, top, 4}, {middle, top + 3.5, 4}, 0.8, wide + 0.2, {DANGER, 0.08, 0.6});
}

// `look` indexes HALF_WIDTHS, so the table needs an entry for each column of the sheet below. The
// widest, 26, spans 4 to 56 in a cell 60 wide.
void rack(Drawing& d, int look) {
    constexpr double HALF_WIDTHS[] = {7, 15, 17, 26};
    double middle = WIDTH / 2.0, half = HALF_WIDTHS[look], top = HEIGHT / 2.0 - 2, low = top + 11;
    for (double side : {-0.5, 0.5}) // struts that lead down behind the hull
        d.capsule({middle + side * half, low, 0}, {middle + side * half * 0.6 + 4, HEIGHT - 1.0, 0}, 1.8, 1.8,
                  {STEEL, -0.1, 0.4});
    d.slab({{middle - half, top}, {middle + half, top}, {middle + half - 2, low}, {middle - half + 2, low}},
           4, 1.5, {STEEL, -0.02, 0.5});
    d.capsule({middle - half, top, 7}, {middle + half, top, 7}, 1.3, 1.3, {BRASS, 0.04, 0.5});
    // Rivets stand 9 pixels apart, counted from the left end: a single one at -3 for a half width
    // of 7, but six from -22 to 23 for 26.
    for (double x = -half + 4; x <= half - 3; x += 9)
        d.ball({middle + x, top + 6, 8}, {1.2, 1.2, 1}, {BRASS, 0.12, 0.5});
}

const Recipe RECIPE([](Album& album) {
    album.sheet("rocket", 14, 22).grid(3, 1, [](Drawing& d, int column, int) { rocket(d, column); });
    album.sheet("rack", WIDTH, HEIGHT).grid(4, 1, [](Drawing& d, int column, int) { rack(d, column); });
});
} // namespace
