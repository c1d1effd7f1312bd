// The signs of gadgets that work the ore.
#include "content/icons/Icons.h"
#include "content/map/tile/OreArt.h"
#include <cmath>

namespace {
// Two rails, and a bulb between them.
void rails(Drawing& d, double middle, double apart, double high) {
    for (double side : {-1.0, 1.0})
        d.capsule({middle + side * apart, 1, 0}, {middle + side * apart, high, 0}, apart * 0.16, apart * 0.16,
                  {STEEL, 0.04, 0.5});
}
void bulb(Drawing& d, Vec3 at, double size) {
    d.ball(at, {size, size, size * 0.7}, {GLASS, 0.04, 0.9});
    d.ball(at + Vec3{0, 0, size}, {size * 0.5, size * 0.5, 1}, {LAMP, 0.2, 0, true});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "lift", ROOT, [](Drawing& d) {
        rails(d, 18, 11, 35);
        for (double y : {10.0, 24.0}) orePiece(d, Ore::Iron, {18, y, 3}, 5, int(y));
        arrow(d, {18, 1, 8}, {0, -1, 0}, LAMP);
    });
    icon(album, "liftorbs", SMALL, [](Drawing& d) {
        rails(d, 11, 8, 21);
        bulb(d, {11, 8, 2}, 4.6);
        d.capsule({11, 12, 2}, {11, 17, 2}, 0.6, 0.6, {ROPE, 0.1});
        orePiece(d, Ore::Iron, {11, 17.5, 3}, 3, 4);
    });
    steps(album, "liftspeed", 2, [](Drawing& d, int step) {
        rails(d, 11, 8, 18);
        bulb(d, {11, 12, 2}, 3.6);
        for (int i = 0; i <= step; ++i) arrow(d, {11, 1.0 + i * 3, 8}, {0, -1, 0}, LAMP);
    });
    icon(album, "liftload", SMALL, [](Drawing& d) {
        bulb(d, {11, 5, 2}, 4);
        for (auto [x, y] : {std::pair{4.0, 16.0}, {11.0, 18.0}, {18.0, 16.0}}) {
            d.capsule({11, 8, 0}, {x, y, 0}, 0.6, 0.6, {ROPE, 0.1});
            orePiece(d, Ore::Iron, {x, y, 3}, 3, int(x));
        }
    });
    icon(album, "liftmoreorbs", SMALL,
         [](Drawing& d) { bulb(d, {6, 6, 0}, 4), bulb(d, {16, 10, 2}, 4), bulb(d, {7, 17, 4}, 4); });
});
} // namespace
