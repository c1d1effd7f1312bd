// A brass cabin whose doors close like eyelids over a lit room, on a rail of its own.
#include "art/Album.h"
#include <algorithm>
#include <cmath>

namespace {
constexpr int PICTURE_SIZE = 30;
constexpr double MIDDLE = PICTURE_SIZE / 2.0;

void cabin(Drawing& d, double open, bool lit) {
    d.capsule({MIDDLE, 3, 0}, {MIDDLE, 27, 0}, 9.4, 9.4, {BRASS, 0.02, 0.6});
    d.capsule({MIDDLE, 8, 8}, {MIDDLE, 22, 8}, 7, 7, {EARTH, lit ? -0.2 : -0.5});
    if (lit) d.ball({MIDDLE, 9, 14}, {5, 2, 1}, {LAMP, 0.1, 0, true});
    double lid = 10 * (1 - open); // each lid's height
    if (lid > 0.5) {
        // Both lids are the same capsule, cut off at the lid's edge. When closed, lid is 10: the
        // upper one ends at 15 and the lower one begins there. At open = 0.65 they leave 8.5 to
        // 21.5 free.
        d.bottom = 5 + lid;
        d.capsule({MIDDLE, 8, 16}, {MIDDLE, 22, 16}, 7, 7, {STEEL, 0.08, 0.6});
        // The upper lid's limit is lifted first, or it would cut off the lower lid too. top is
        // reset afterwards for the parts drawn later.
        d.bottom = 1e9, d.top = 25 - lid;
        d.capsule({MIDDLE, 8, 16}, {MIDDLE, 22, 16}, 7, 7, {STEEL, -0.02, 0.6});
        d.top = 0;
    }
    d.ball({MIDDLE, 2, 12}, {2.4, 1.8, 2}, {lit ? LAMP : RUBBER, lit ? 0.3 : 0.04, 0, lit});
    for (double side : {-1.0, 1.0})
        d.capsule({MIDDLE + side * 8.6, 11, 14}, {MIDDLE + side * 8.6, 19, 14}, 1, 1, {BRASS, 0.14, 0.5});
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("cabin", PICTURE_SIZE, PICTURE_SIZE);
    sheet.animation("close", 6, 14, Once).draw([](Drawing& d, double t) { cabin(d, 1 - t, false); });
    sheet.animation("open", 6, 14, Once).draw([](Drawing& d, double t) { cabin(d, t, true); });
    // Ends with the doors 0.65 open, where "deactivate" starts, so one leads into the other
    // without a jump.
    sheet.animation("activate", 5, 14, Once).draw([](Drawing& d, double t) { cabin(d, 1 - 0.35 * t, true); });
    sheet.animation("deactivate", 5, 14, Once).draw([](Drawing& d, double t) {
        cabin(d, 0.65 + 0.35 * t, true);
    });

    album.picture("rail", 10, 24, [](Drawing& d) {
        d.fill([](int x, int y) {
            if (y % 24 < 2 && x > 0 && x < 9) return pixel(BRASS, y == 0 ? 5 : 3);
            // The distance to the nearer side makes both halves alike: columns 2 and 7 are light,
            // 3 and 6 are dark.
            int edge = std::min(x, 9 - x);
            return edge == 2 ? pixel(STEEL, 5) : edge == 3 ? pixel(STEEL, 2) : Pixel{};
        });
    });
    album.picture("cable", 2, 8, [](Drawing& d) {
        // The diagonal stripes repeat every 4 rows, so pictures of 8 rows join without a seam.
        d.fill([](int x, int y) { return pixel(RUBBER, (x + y) % 4 < 2 ? 5 : 3); });
    });
    album.picture("buffer", 16, 8, [](Drawing& d) {
        d.slab({{1, 5}, {15, 5}, {13, 8}, {3, 8}}, 2, 1, {BRASS, 0, 0.5});
        d.capsule({5, 3, 4}, {11, 3, 4}, 1.6, 1.6, {RUBBER, 0.1, 0.5});
    });
});
} // namespace
