// The name and the sign of the game: a dome above the ground, a drill below it.
#include "art/Album.h"
#include "content/map/tile/OreArt.h"
#include <cmath>
#include <numbers>

namespace {
void groove(Drawing& d, double x, double top, double half, double length, Material material, double turn) {
    for (double y = top + 2; y < top + length - 2; y += 0.04) {
        double wide = half * (1 - (y - top) / length), angle = (y - top) * 0.5 + turn;
        if (std::cos(angle) > -0.1) d.dot(int(x + std::sin(angle) * wide), int(y), material, 2);
    }
}

void drillTip(Drawing& d, double x, double top, double half, double length) {
    d.top = top;
    d.capsule({x, top, 0}, {x, top + length, 0}, half, 0.8, {STEEL, 0.06, 0.5});
    d.top = 0;
    groove(d, x, top, half, length, STEEL, 1);
}

// Two lit windows look out, like everyone's eyes down there.
void dome(Drawing& d, double x, double ground, double radius) {
    d.bottom = ground;
    d.ball({x, ground, 0}, {radius, radius, radius * 0.8}, {DOME, 0.02, 0.5});
    d.bottom = 1e9;
    double rim = radius * 0.15;
    d.capsule({x - radius, ground, radius}, {x + radius, ground, radius}, rim, rim, {TRIM, 0.06, 0.4});
    for (double side : {-0.4, 0.4}) {
        double wx = x + side * radius, wy = ground - radius * 0.46;
        d.ball({wx, wy, radius}, {radius * 0.2, radius * 0.24, 1}, {RUBBER, -0.1});
        d.ball({wx, wy, radius + 4}, {radius * 0.12, radius * 0.17, 1}, {LAMP, 0.2, 0, true});
    }
}

const Recipe RECIPE([](Album& album) {
    album.picture("emblem", 64, 64, [](Drawing& d) {
        drillTip(d, 32, 34, 15, 27);
        dome(d, 32, 33, 25);
    });
    album.picture("logo", 208, 76, [](Drawing& d) {
        auto bar = [&](std::vector<Vec3> corners, double z) {
            d.slab(corners, z, 3.2, {TRIM, -0.16, 0.3}, {-0.1, -0.3, 1});
        };
        bar({{8, 12}, {21, 12}, {21, 62}, {8, 62}}, 6); // K
        bar({{21, 34}, {38, 12}, {54, 12}, {30, 41}}, 4);
        bar({{25, 35}, {36, 28}, {57, 62}, {40, 62}}, 5);
        // O: the base, and the rock with what is worth digging for.
        d.top = 37;
        d.ball({84, 37, 0}, {25, 25.5, 14}, {ROCK, 0.36});
        d.top = 0;
        for (int i = 0; i < 7; ++i) {
            double angle = 0.35 + i * 0.41, far = i % 2 ? 19 : 12;
            orePiece(d, i % 3 ? Ore::Iron : Ore::Water,
                     {84 + std::cos(angle) * far, 38 + std::sin(angle) * far, 14}, 2.6 + (i % 3) * 0.5, i);
        }
        dome(d, 84, 37, 25);
        bar({{117, 12}, {130, 12}, {130, 62}, {117, 62}}, 6); // L
        bar({{117, 50}, {147, 50}, {147, 62}, {117, 62}}, 6);
        drillTip(d, 173, 20, 20, 47); // V
        bar({{148, 12}, {198, 12}, {194, 24}, {152, 24}}, 40);
    });
});
} // namespace
