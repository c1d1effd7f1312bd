// Pictures of the title: the game's name, its emblem, and the mine below.
#include "art/Album.h"
#include "content/kolv/SignArt.h"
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

// The mine below the title is a gallery through the rock, as wide as the picture.
constexpr int GALLERY_TOP = 72, GALLERY_HEIGHT = 26;
// How deep a pixel lies in the rock: 0 or less in the open gallery.
double rockAt(int x, int y) {
    double worn = (noise(x / 9.0, 3, 61) - 0.5) * 5, floor = (noise(x / 14.0, 9, 62) - 0.5) * 3;
    return std::max(GALLERY_TOP + worn - y, y - (GALLERY_TOP + GALLERY_HEIGHT + floor));
}
Pixel mine(int x, int y) {
    double inside = rockAt(x, y),
           grainy = noise(x / 5.0, y / 4.0, 63) * 0.6 + noise(x / 2.0, y / 2.0, 64) * 0.4;
    if (inside <= 0) return pixel(EARTH, grainy > 0.62 ? 1 : 0); // the wall at the back
    if (inside < 1.5) return pixel(ROCK, 5);
    // The soil above is darker; stones along the gallery are lit by the miner.
    double soil = 0.3 * (1 - (y - 30) / 22.0) + (grainy - 0.5) * 0.3;
    if (soil > 0.06) return pixel(EARTH, 1 + int(std::clamp(soil + weave(x, y) * 0.12, 0.0, 0.99) * 6));
    double blocks = grain(x / 12, (y + (x / 12) % 2 * 4) / 8, 65), light = std::max(0.0, 1 - inside / 22);
    return pixel(ROCK, int(std::clamp(light * 2.6 + (blocks - 0.5) * 1.2 + (grainy - 0.5) * 1.4, 0.0, 4.0)));
}
// Ore in the rock.
void seams(Drawing& d) {
    const struct {
        int x, y;
        Ore ore;
    } seams[] = {{26, 60, Ore::Iron},   {70, 107, Ore::Water}, {118, 62, Ore::Iron},
                 {161, 109, Ore::Iron}, {208, 60, Ore::Sand},  {250, 108, Ore::Water},
                 {291, 58, Ore::Iron},  {432, 60, Ore::Iron},  {462, 104, Ore::Water}};
    int seed = 0;
    for (auto& [x, y, ore] : seams)
        for (int i = 0; i < 6; ++i, ++seed) {
            double angle = grain(seed, 1, 66) * 6.3, far = 2 + grain(seed, 2, 66) * 8;
            orePiece(d, ore, {x + std::cos(angle) * far, y + std::sin(angle) * far * 0.7, 4},
                     2.2 + grain(seed, 3, 66) * 1.6, seed);
        }
}

const Recipe RECIPE([](Album& album) {
    album.picture("mine", 980, 220, [](Drawing& d) { d.fill(mine); });
    album.picture("seams", 480, 120, seams);
    album.picture("emblem", 64, 64, [](Drawing& d) {
        drillTip(d, 32, 34, 15, 27);
        signDome(d, 32, 33, 25);
    });
    album.picture("logo", 208, 76, [](Drawing& d) {
        auto bar = [&](std::vector<Vec3> corners, double z) {
            d.slab(corners, z, 3.2, {TRIM, -0.16, 0.3}, {-0.1, -0.3, 1});
        };
        bar({{8, 12}, {21, 12}, {21, 62}, {8, 62}}, 6); // the letter K
        bar({{21, 34}, {38, 12}, {54, 12}, {30, 41}}, 4);
        bar({{25, 35}, {36, 28}, {57, 62}, {40, 62}}, 5);
        // The letter O: the Kolv's dome above, and rock with ore below.
        d.top = 37;
        d.ball({84, 37, 0}, {25, 25.5, 14}, {ROCK, 0.36});
        d.top = 0;
        for (int i = 0; i < 7; ++i) {
            double angle = 0.35 + i * 0.41, far = i % 2 ? 19 : 12;
            orePiece(d, i % 3 ? Ore::Iron : Ore::Water,
                     {84 + std::cos(angle) * far, 38 + std::sin(angle) * far, 14}, 2.6 + (i % 3) * 0.5, i);
        }
        signDome(d, 84, 37, 25);
        bar({{117, 12}, {130, 12}, {130, 62}, {117, 62}}, 6); // the letter L
        bar({{117, 50}, {147, 50}, {147, 62}, {117, 62}}, 6);
        drillTip(d, 173, 20, 20, 47); // the letter V
        bar({{148, 12}, {198, 12}, {194, 24}, {152, 24}}, 40);
    });
});
} // namespace
