// A bee: a spark with wings.
#include "art/Album.h"
#include <cmath>

namespace {
const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("bee", 9, 9);
    // A beat of 1 lifts the wing tips to y = 1.6, and -1 lowers them to 6.4.
    auto bee = [](Drawing& d, double beat, double size) {
        for (double side : {-1.0, 1.0})
            d.capsule({4.5, 4, 0}, {4.5 + side * 3, 4 - beat * 2.4, 0}, 0.7 * size, 0.8 * size,
                      {BONE, 0, 0.2});
        d.ball({4.5, 5, 3}, {1.9 * size, 1.5 * size, 1}, {DANGER, 0.1, 0, true});
    };
    sheet.animation("fly", 4, 18).draw([=](Drawing& d, double t) { bee(d, std::cos(t * 6.283), 1); });
    // Starts swollen to 1.3 and shrinks to the size that "fly" has, so the return to it is smooth.
    sheet.animation("hit", 3, 16, Once).draw([=](Drawing& d, double t) { bee(d, -1, 1.3 - t * 0.3); });
    sheet.animation("die", 5, 16, Once).draw([=](Drawing& d, double t) {
        if (t < 1) bee(d, -1, 1 - t);
    });
});
} // namespace
