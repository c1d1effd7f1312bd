// Icons of game modes and of their upgrades: ore sent away by rocket, and harder waves for the other team.
#include "content/icons/Icons.h"
#include "content/map/tile/OreArt.h"
#include <cmath>

namespace {
// A stubby rocket. Its cargo is visible in the window.
void rocket(Drawing& d, Vec3 foot, double size, Ore cargo) {
    // Everything is measured upward from foot in units of size, with the nose ending 2.12 sizes
    // above it. At size 14 and foot y 30 that is y 0.32, so a larger rocket would leave the
    // picture.
    for (double side : {-1.0, 1.0})
        d.slab({foot + Vec3{side * size * 0.4, -size * 0.7, 0}, foot + Vec3{side * size * 0.95, 0, 0},
                foot + Vec3{side * size * 0.35, -size * 0.12, 0}},
               0, 0.4, {WARNING, -0.05, 0.4}, {side * 0.4, -0.3, 1});
    d.capsule(foot + Vec3{0, -size * 0.5, 2}, foot + Vec3{0, -size * 1.2, 2}, size * 0.52, size * 0.46,
              {BONE, 0.06, 0.6});
    d.ball(foot + Vec3{0, -size * 1.62, 2}, {size * 0.34, size * 0.5, size * 0.3}, {WARNING, 0.05, 0.6});
    orePiece(d, cargo, foot + Vec3{0, -size * 0.82, size * 0.6}, size * 0.4, 7);
    // The flame goes below foot by 0.3 of the size, so callers must leave room under it.
    glow(d, foot + Vec3{0, size * 0.08, 0}, foot + Vec3{0, size * 0.3, 0}, size * 0.16, FIRE, 0.3);
}
void crate(Drawing& d, Vec3 at, double size, Ore cargo) {
    // The ore lies behind the crate's front, and its centre is above the front's upper edge, so it
    // looks out at the top. Here size is half the crate's width.
    orePiece(d, cargo, at + Vec3{0, -size * 0.75, -1}, size * 0.62, 5);
    d.slab({at + Vec3{-size, -size * 0.5, 0}, at + Vec3{size, -size * 0.5, 0}, at + Vec3{size * 0.9, size, 0},
            at + Vec3{-size * 0.9, size, 0}},
           4, 1, {BARK, 0.08, 0.3});
    // Two dark grooves at z 6, in front of the slab at 4, divide the front into boards.
    for (double y : {-0.1, 0.55})
        d.capsule(at + Vec3{-size * 0.8, size * y, 6}, at + Vec3{size * 0.8, size * y, 6}, 0.5, 0.5,
                  {BARK, -0.1});
}
void clockFace(Drawing& d, Vec3 at, double size, int quarter) {
    d.ball(at, {size, size, 2}, {BONE, 0.12, 0.3});
    d.ring(at + Vec3{0, 0, 2}, {size, size}, 0.8, {BRASS, 0, 0.5});
    // Taking off a quarter turn makes 0 point straight up, as angle 0 points right. Quarter 1 then
    // points right, 2 down and 3 left.
    double angle = quarter * TURN / 4 - TURN / 4;
    d.capsule(at + Vec3{0, 0, 4}, at + Vec3{std::cos(angle) * size * 0.62, std::sin(angle) * size * 0.62, 4},
              0.6, 0.5, {WARNING, 0});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "prestige", ROOT, [](Drawing& d) {
        rocket(d, {18, 30, 0}, 14, Ore::Iron);
        for (double x : {6.0, 30.0}) d.ball({x, 31, -2}, {5, 3, 2}, {SMOKE, 0.1});
    });
    icon(album, "prestigesendiron", SMALL, [](Drawing& d) { rocket(d, {11, 18, 0}, 9, Ore::Iron); });
    icon(album, "prestigesendwater", SMALL, [](Drawing& d) { rocket(d, {11, 18, 0}, 9, Ore::Water); });
    icon(album, "prestigesendcobalt", SMALL, [](Drawing& d) { rocket(d, {11, 18, 0}, 9, Ore::Sand); });
    icon(album, "prestigeprovoke", SMALL, [](Drawing& d) {
        fiend(d, {9, 14, 0}, 6.4);
        // The rocket is smaller and at a higher z, so it passes in front of the monster.
        rocket(d, {18, 12, 8}, 5, Ore::Iron);
    });
    icon(album, "prestigedare", SMALL, [](Drawing& d) {
        fiend(d, {9, 14, 0}, 6.4);
        for (double side : {-1.0, 1.0}) // a multiplication sign, as this upgrade multiplies the score
            d.capsule({17 - 3 * side, 3, 8}, {17 + 3 * side, 9, 8}, 1.1, 1.1, {BRASS, 0.16, 0.6});
    });
    icon(album, "prestigetakeoff", SMALL, [](Drawing& d) {
        // The ground line is raised to y 12, which leaves room for the flames from 15 to 19 below
        // the dome.
        dome(d, 11, 12, 7, DOME);
        for (double x : {7.0, 15.0}) glow(d, {x, 15, 0}, {x, 19, 0}, 1.3, FIRE, 0.25);
    });
    icon(album, "versus", ROOT, [](Drawing& d) {
        // Both domes are finished before the swords, which lie across them at z 2. With radius 7
        // around x 8 and 28 the domes stay inside the 36 pixels.
        for (double side : {-1.0, 1.0}) dome(d, 18 + side * 10, 31, 7, PLAYER[side < 0 ? 0 : 2], 0.05);
        for (double side : {-1.0, 1.0})
            d.capsule({18 + side * 10, 18, 2}, {18 - side * 9, 4, 2}, 1.3, 0.7, {STEEL, 0.1, 0.7});
    });
    icon(album, "versussendiron", SMALL, [](Drawing& d) {
        crate(d, {9, 13, 0}, 6, Ore::Iron);
        d.capsule({18, 20, 2}, {18, 3, 2}, 0.7, 0.7, {STEEL, 0.1, 0.5});
        // Two corners of the pennant lie on the pole at x 18, so pole and pennant must move
        // together.
        d.slab({{18, 3}, {10, 5}, {18, 9}}, 5, 0.4, {WARNING, 0.1});
    });
    icon(album, "versusdisturb", SMALL, [](Drawing& d) {
        dome(d, 11, 20, 6, PLAYER[2]);
        fiend(d, {11, 8, 8}, 4.4);
    });
    icon(album, "versusincite", SMALL, [](Drawing& d) {
        fiend(d, {11, 13, 0}, 7);
        // A way of -1 in y points both arrows up, with their tips at y 2 beside the horns.
        for (double x : {4.0, 18.0}) arrow(d, {x, 2, 8}, {0, -1, 0}, DANGER);
    });
    icon(album, "spycam", SMALL, [](Drawing& d) {
        // Two tubes meet at (7, 6) to form a periscope, with its glass in front of the right end.
        d.capsule({7, 20, 0}, {7, 6, 0}, 2.4, 2.4, {BRASS, 0, 0.5}),
            d.capsule({7, 6, 2}, {14, 6, 2}, 2.4, 2, {BRASS, 0.06, 0.5});
        d.ball({17, 6, 3}, {2, 3, 1}, {GLASS, 0.2, 0.9, true});
    });
    icon(album, "spyinventory", SMALL, [](Drawing& d) {
        crate(d, {9, 15, 0}, 6, Ore::Iron);
        // The iris shares the centre of the white of the eye and lies 4 further forward.
        d.ball({13, 6, 6}, {6, 3.6, 2}, {BONE, 0.2}), d.ball({13, 6, 10}, {2, 2, 1}, {WATER, 0, 0.8});
    });
    icon(album, "assignments", ROOT, [](Drawing& d) {
        d.slab({{8, 4}, {28, 4}, {28, 33}, {8, 33}}, 0, 1.2, {BONE, 0.1});
        d.capsule({14, 4, 4}, {22, 4, 4}, 1.8, 1.8, {STEEL, 0.05, 0.5});
        d.ball({18, 18, 6}, {6, 6, 2}, {BRASS, 0.1, 0.8});
        // The ribbons start at y 22, inside the medal, whose edge is at 24, and lie behind it, so
        // no gap shows.
        for (double side : {-1.0, 1.0})
            d.slab({{18 + side, 22}, {18 + side * 5, 30}, {18 + side * 1.4, 28}}, 4, 0.4, {WARNING, 0});
    });
    icon(album, "assignmentssendiron", SMALL, [](Drawing& d) { crate(d, {11, 13, 0}, 7, Ore::Iron); });
    icon(album, "assignmentssendcobalt", SMALL, [](Drawing& d) { crate(d, {11, 13, 0}, 7, Ore::Sand); });
    steps(album, "assignmentsdue", 3, [](Drawing& d, int step) {
        crate(d, {8, 10, 0}, 5.4, Ore::Iron);
        // The level serves as the quarter, so the hand points right, down and left at levels 1 to
        // 3. The clock ends at y 17, above the lights that steps adds.
        clockFace(d, {16, 12, 10}, 5, step);
    });
});
} // namespace
