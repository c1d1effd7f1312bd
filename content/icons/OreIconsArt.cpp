// The signs of gadgets that work the ore.
#include "content/icons/Icons.h"
#include "content/map/tile/OreArt.h"
#include <cmath>
#include <tuple>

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

void netted(Drawing& d, Vec3 at, double size) {
    for (auto [x, y, ore] :
         {std::tuple{-0.4, -0.3, Ore::Iron}, {0.45, -0.2, Ore::Water}, {0.0, 0.5, Ore::Iron}})
        orePiece(d, ore, at + Vec3{x * size, y * size, 0}, size * 0.52, int(x * 9 + 20));
    for (double side : {-0.5, 0.5}) {
        d.ring(at + Vec3{0, 0, size}, {size * std::abs(side), size}, 0.6, {ROPE, 0.16});
        d.ring(at + Vec3{0, 0, size}, {size, size * std::abs(side)}, 0.6, {ROPE, 0.16});
    }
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

    icon(album, "resourcepacker", ROOT, [](Drawing& d) {
        d.ring({18, 18, 0}, {14, 14}, 2, {ROPE, 0.08, 0.3});
        netted(d, {18, 18, 3}, 9);
    });
    steps(album, "resourcepackercharges", 3, [](Drawing& d, int) {
        d.ring({11, 9, 0}, {7, 7}, 1.3, {ROPE, 0.08, 0.3});
        d.ring({11, 9, 2}, {4, 4}, 1.1, {ROPE, 0.2, 0.3});
    });
    icon(album, "resourcepackercount", SMALL, [](Drawing& d) { netted(d, {11, 11, 3}, 8.5); });
    icon(album, "resourcepackerquick", SMALL, [](Drawing& d) {
        d.ring({11, 11, 0}, {7.5, 7.5}, 1.4, {ROPE, 0.08, 0.3}, 0.6, 5.4);
        arrow(d, {18, 6, 5}, {0.6, -0.8, 0}, LAMP);
        orePiece(d, Ore::Iron, {11, 11, 3}, 3.4, 2);
    });

    icon(album, "prospectionmeter", ROOT, [](Drawing& d) {
        for (auto [y, wide, ore] :
             {std::tuple{6.0, 28.0, IRON}, {14.0, 20.0, WATER}, {22.0, 12.0, SAND}, {30.0, 24.0, BEACON}}) {
            d.capsule({5, y, 0}, {31, y, 0}, 2.6, 2.6, {RUBBER, 0, 0.3});
            glow(d, {5, y, 4}, {5 + wide - 3, y, 4}, 1.5, ore, 0.12);
        }
    });
    steps(album, "prospectionmeterrange", 2, [](Drawing& d, int step) {
        orePiece(d, Ore::Iron, {11, 10, 3}, 3, 4);
        for (int i = 0; i <= step; ++i)
            d.ring({11, 10, 0}, {5.0 + i * 2.2, 5.0 + i * 2.2}, 0.8, {LAMP, 0.1, 0, true}, 3.5, 5.9);
    });
    for (auto [name, ore] : {std::pair{"water", Ore::Water}, {"sand", Ore::Sand}})
        icon(album, std::string("prospectionmeter") + name, SMALL, [ore](Drawing& d) {
            orePiece(d, ore, {11, 8, 3}, 5, 4);
            d.capsule({4, 18, 0}, {18, 18, 0}, 2, 2, {RUBBER, 0, 0.3});
            glow(d, {4, 18, 4}, {13, 18, 4}, 1.1, oreMaterial(ore), 0.12);
        });
    icon(album, "prospectionmetergadget", SMALL, [](Drawing& d) {
        d.ball({11, 8, 0}, {6, 5.4, 4}, {STEEL, 0.04, 0.6});
        d.ball({11, 8, 6}, {2.4, 2.4, 2}, {BEACON, 0.3, 0, true});
        d.capsule({4, 18, 0}, {18, 18, 0}, 2, 2, {RUBBER, 0, 0.3});
        glow(d, {4, 18, 4}, {13, 18, 4}, 1.1, BEACON, 0.12);
    });
});
} // namespace
