// Icons of the second Tarrow, the sphere shooter, and of its upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Paints the shooter and its upgrades from small shapes such as spheres, rocks and trails. RECIPE
// at the end ties names to painters; those given to steps receive the step number and use it for a
// size or a count, or ignore it where the picture stays the same. The painters share no state, so
// their order does not matter.
void sphere(Drawing& d, Vec3 at, double size) {
    d.ball(at, {size, size, size}, {ENERGY, 0.12, 0.5, true});
    d.ball({at.x - size * 0.3, at.y - size * 0.3, at.z + size}, {size * 0.4, size * 0.4, 1},
           {TEXT, 0.4, 0, true});
}
// Here x and y are the upper left corner, not the middle as in sphere.
void rock(Drawing& d, double x, double y, double width, double height) {
    d.slab({{x, y, 0}, {x + width, y, 0}, {x + width, y + height, 0}, {x, y + height, 0}}, 0, 1.5,
           {EARTH, 0.05});
}
void trail(Drawing& d, Vec3 from, Vec3 to, Material material = ENERGY) {
    glow(d, from, to, 0.7, material, 0.05);
}

void heavier(Drawing& d, int step) {
    trail(d, {2, 3, 0}, {9, 9, 0});
    sphere(d, {12, 11, 4}, 3.4 + step * 0.7);
}
// The last step adds two spheres instead of one: steps 1 to 4 show 2, 3, 4 and 6. Starting at
// minus a quarter turn puts the first sphere at the top.
void more(Drawing& d, int step) {
    int count = step + (step == 4 ? 2 : 1);
    for (int i = 0; i < count; ++i) {
        double angle = i * TURN / count - TURN / 4;
        sphere(d, {11 + std::cos(angle) * 6, 10 + std::sin(angle) * 6, 4}, 2.4);
    }
}
void hand(Drawing& d, int step) {
    rock(d, 14, 2, 7, 16);
    d.capsule({2, 10, 2}, {9, 10, 2}, 1.8, 2, {CLOTH, 0.1});
    d.ball({11, 10, 4}, {3.4, 4, 3}, {STEEL, 0.1, 0.5});
    // One more spark than step. They start 3.2 apart but end 3.4 apart, so they are not quite
    // parallel.
    for (int i = 0; i <= step; ++i) glow(d, {13, 5.0 + i * 3.2, 8}, {11, 3.6 + i * 3.4, 8}, 0.6, FIRE, 0.25);
}
void flight(Drawing& d, int step) {
    Material coat = PLAYER[0];
    d.ring({14, 6, -2}, {5.4, 5.4}, 1, {STEEL, 0.06, 0.4});
    // The hem of the coat flies behind.
    d.slab({{12, 8, 0}, {17, 8, 0}, {17, 18, 0}, {7, 17, 0}}, 2, 2, {coat, 0.05});
    d.ball({14, 6, 4}, {3.6, 3.8, 3}, {coat, 0.08, 0.25});
    d.ball({15, 6.4, 8}, {2.4, 1.8, 1}, {RUBBER, -0.3});
    // The eyes need depth 7 or more to show on the dark visor rather than behind the front of the
    // coat, so keep them ahead when moving parts.
    for (int eye : {14, 16}) d.dot(eye, 6, LAMP, 7);
    for (int i = 0; i < step; ++i) glow(d, {1, 5.0 + i * 4, 0}, {5, 5.0 + i * 4, 0}, 0.6, TEXT, 0);
}
void ore(Drawing& d, Vec3 at, double size = 2.4) { d.ball(at, {size, size, 2}, {IRON, 0.1, 0.4}); }
void load(Drawing& d, int step) {
    // The ore stays in place for both steps; only the number of arrows above it grows.
    for (auto [x, y] : {std::pair(8.0, 13.0), {13.0, 14.0}, {10.5, 9.5}}) ore(d, {x, y, 4});
    for (int i = 0; i < step; ++i) arrow(d, {11, 2.0 + i * 3, 6}, {0, -1, 0}, ENERGY);
}
void shepherd(Drawing& d) {
    for (auto [x, y] : {std::pair(5.0, 15.0), {9.0, 17.0}, {6.0, 10.5}}) ore(d, {x, y, 4}, 2);
    trail(d, {8, 13, 0}, {16, 6, 0});
    d.ball({16.5, 5.5, 4}, {3, 3.2, 3}, {CLOTH, 0.1, 0.3});
}
// Takes the step number just to fit what steps expects, and draws the same picture for each step.
void racket(Drawing& d, int) {
    d.ring({14, 10, 2}, {4, 8}, 1.2, {ENERGY, 0.2, 0, true});
    trail(d, {2, 4, 0}, {11, 9, 0});
    sphere(d, {4, 14, 4}, 2.8);
}
void blades(Drawing& d, int) {
    glow(d, {11, 1, 6}, {11, 18, 6}, 0.8, TEXT, 0.3);
    // The side also shifts the height, so the halves lie at (6, 8) and (16, 12), on a slant across
    // the cut.
    for (double side : {-1.0, 1.0}) sphere(d, {11 + side * 5, 10 + side * 2, 3}, 3);
}
void implosion(Drawing& d, int) {
    for (int i = 0; i < 3; ++i) {
        double angle = i * TURN / 3 + 0.5;
        // The rays reach 9 sideways but only 8 up and down, so they lie on a slightly flat
        // ellipse.
        glow(d, {11, 10, 0}, {11 + std::cos(angle) * 9, 10 + std::sin(angle) * 8, 0}, 0.9, ENERGY, 0.25);
    }
    d.ball({11, 10, 6}, {3.4, 3.4, 2}, {RUBBER, -0.4});
    // At radius 4.2 the bright ring encloses the dark core of 3.4 and sets it off from the rays.
    d.ring({11, 10, 6}, {4.2, 4.2}, 0.9, {TEXT, 0.3, 0, true});
}
void wide(Drawing& d) {
    // Blocks 6 high at a distance of 6.6 leave a seam of 0.6 between them, and the column ends at
    // y 20.2.
    for (int i = 0; i < 3; ++i) rock(d, 14, 1 + i * 6.6, 7, 6);
    sphere(d, {9, 11, 6}, 3.4);
    for (double side : {-1.0, 1.0}) glow(d, {13, 11 + side * 2, 8}, {16, 11 + side * 6, 8}, 0.7, FIRE, 0.25);
}

void shooter(Drawing& d, Material coat) {
    d.ring({18, 12, -4}, {11, 11}, 1.6, {STEEL, 0.06, 0.4});
    d.slab({{14, 16, 0}, {22, 16, 0}, {28, 34, 0}, {8, 34, 0}}, 2, 4, {coat, 0, 0.2}, {-0.15, -0.1, 1});
    d.ball({18, 12, 6}, {6.6, 7, 6}, {coat, 0.08, 0.25});
    d.ball({18.6, 13, 12}, {4.8, 3.6, 1}, {RUBBER, -0.3});
    // Depth 16 brings the eyes in front of the visor, which lies at 12 and is 1 deep.
    for (double eye : {16.4, 20.8}) glow(d, {eye, 12, 16}, {eye, 14, 16}, 1, LAMP, 0.29);
    for (int i = 0; i < 4; ++i) {
        // The spheres are a quarter turn apart. The added 0.5 turns them off the axes, so none
        // sits straight above the head.
        double angle = i * TURN / 4 + 0.5;
        sphere(d, {18 + std::cos(angle) * 14, 14 + std::sin(angle) * 12, 8}, 2.6);
    }
}

const Recipe RECIPE([](Album& album) {
    // The first colour gets the bare name and the others a suffix, such as tarrow2_color1. The
    // painter copies colour, so it keeps its own index after the loop moves on.
    for (size_t colour = 0; colour < std::size(PLAYER); ++colour)
        icon(album, colour == 0 ? "tarrow2" : "tarrow2_color" + std::to_string(colour), ROOT,
             [=](Drawing& d) { shooter(d, PLAYER[colour]); });
    steps(album, "tarrow2spheres", 4, heavier);
    steps(album, "tarrow2reload", 4, more);
    steps(album, "tarrow2drill", 3, hand);
    steps(album, "tarrow2speed", 3, flight);
    steps(album, "tarrow2bundle", 2, load);
    icon(album, "tarrow2guide", SMALL, shepherd);
    steps(album, "tarrow2reflect", 2, racket);
    steps(album, "tarrow2split", 2, blades);
    steps(album, "tarrow2explode", 2, implosion);
    icon(album, "tarrow2pinballdestroyadjacenttiles", SMALL + 1, wide);
});
} // namespace
