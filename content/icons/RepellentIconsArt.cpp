// Icons of the repellent and of its upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Draws a flask of fluid, clouds and a few extra marks, and combines them into the pictures that
// RECIPE registers. The flask is built from back to front: glass, fluid, neck, rim. For the fluid
// it changes the upper drawing limit of the shared Drawing, so it has to restore that limit before
// it goes on.
void flask(Drawing& d, Vec3 at, double size, Material fluid = SLIME) {
    d.ball(at, {size, size, size * 0.5}, {GLASS, -0.15, 0.3});
    // Gives the fluid a level surface by cutting off what lies above it: for y 13 and size 5,
    // above y 12.
    d.top = at.y - size * 0.2;
    d.ball(at + Vec3{0, 0, 2}, {size * 0.86, size * 0.86, size * 0.6}, {fluid, 0.12, 0.8});
    // The neck and rim lie above the fluid's surface and would be cut away if the limit stayed.
    d.top = 0;
    d.capsule(at + Vec3{0, -size * 0.9, 4}, at + Vec3{0, -size * 1.6, 4}, size * 0.32, size * 0.28,
              {BRASS, 0.06, 0.6});
    d.capsule(at + Vec3{-size * 0.5, -size * 1.7, 5}, at + Vec3{size * 0.5, -size * 1.7, 5}, size * 0.16,
              size * 0.16, {BRASS, 0.1, 0.6});
}
void clouds(Drawing& d, Material material) {
    for (auto [x, y, size] : {std::tuple{5.0, 16.0, 3.6}, {11.0, 18.0, 4.2}, {17.0, 16.0, 3.6}})
        d.ball({x, y, 9}, {size, size * 0.7, 2}, {material, 0.2, 0.2});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "repellent", ROOT, [](Drawing& d) {
        flask(d, {15, 23, 0}, 9.5);
        d.capsule({15, 7, 3}, {26, 8, 3}, 1.6, 1.4, {BRASS, 0.04, 0.6});
        for (auto [x, y, size] : {std::tuple{29.0, 12.0, 2.2}, {31.0, 17.0, 1.6}, {28.0, 19.0, 1.2}})
            d.ball({x, y, 6}, {size, size, 1}, {SLIME, 0.2, 0.6});
    });
    // The step number is ignored, so the steps share one picture.
    steps(album, "repellentdelay", 3, [](Drawing& d, int) {
        flask(d, {7, 13, 0}, 5);
        glow(d, {13, 10, 4}, {19, 10, 4}, 0.8, LAMP, 0.24);
        arrow(d, {20, 10, 4}, {1, 0, 0}, LAMP);
    });
    icon(album, "repellentovercharge", SMALL, [](Drawing& d) {
        flask(d, {8, 14, 0}, 5.4);
        bolt(d, {17, 5, 5}, 1.5);
    });
    icon(album, "repellentbattlehealthreduction", SMALL, [](Drawing& d) {
        fiend(d, {11, 10, -9}, 5);
        clouds(d, SAND);
    });
    icon(album, "repellentbattleslowdown", SMALL, [](Drawing& d) {
        fiend(d, {11, 10, -9}, 5);
        clouds(d, WATER);
    });
    steps(album, "repellentbattleslowdownstun", 2, [](Drawing& d, int) {
        for (int arm = 0; arm < 3; ++arm) {
            // A stroke runs through the middle to both sides, so three of them, a sixth of a turn
            // apart, make six arms. The extra twelfth sets one stroke upright.
            double angle = arm * TURN / 6 + TURN / 12;
            Vec3 way{std::cos(angle) * 7.5, std::sin(angle) * 7.5, 0}, middle{11, 10, 0};
            d.capsule(middle - way, middle + way, 1, 1, {WATER, 0.22, 0.5});
        }
        d.ball({11, 10, 3}, {2.6, 2.6, 2}, {WATER, 0.3, 0.7});
    });
});
} // namespace
