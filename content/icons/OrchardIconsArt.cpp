// Icons of the orchard and of its upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Composes the pictures from three shared shapes. The lambda in RECIPE names a picture and gives
// it a painter, which calls the shapes with coordinates for that picture. The shapes draw straight
// into the Drawing they receive and keep no state. Smaller y is higher up, so the stem and leaf of
// a fruit have negative offsets.
void fruit(Drawing& d, Vec3 at, double size) {
    d.ball(at, {size, size * 1.05, size * 0.8}, {FRUIT, 0.06, 0.8});
    d.capsule(at + Vec3{0, -size, 1}, at + Vec3{size * 0.5, -size * 1.5, 1}, size * 0.16, size * 0.1,
              {BARK, 0.1});
    d.ball(at + Vec3{size * 0.9, -size * 1.4, 2}, {size * 0.5, size * 0.28, 1}, {LEAF, 0.1}, -0.4);
}
// The two pieces of a root share the point (11 + side * 9, 12), so the joint has no gap. Only the
// tips follow shut: for side 1 the tip is at x 19 for 0, at 16 for 0.5 and at 19.6 for -0.1.
void roots(Drawing& d, double shut) {
    for (double side : {-1.0, -0.4, 0.4, 1.0}) {
        d.capsule({11 + side * 8, 21, 0}, {11 + side * 9, 12, 2}, 1.6, 1.2, {BARK, 0.04});
        d.capsule({11 + side * 9, 12, 2}, {11 + side * (8 - shut * 6), 5, 2}, 1.2, 0.5, {BARK, 0.08});
    }
}
void shields(Drawing& d, double radius) {
    for (int i = -1; i <= 1; ++i) {
        double angle = -TURN / 4 + i * 0.85;
        // The tilt is 0 for the middle shield, and the outer two lean by 0.85 to follow the arc.
        d.ball({11 + std::cos(angle) * radius, 18 + std::sin(angle) * radius, 3}, {4.2, 2.6, 2},
               {FRUIT, 0.05, 0.7}, angle + TURN / 4);
    }
}

const Recipe RECIPE([](Album& album) {
    icon(album, "orchard", ROOT, [](Drawing& d) {
        d.capsule({17, 33, 0}, {19, 18, 0}, 3, 1.8, {BARK, 0.05});
        for (Vec3 leaf : {Vec3{10, 13, 2}, {26, 13, 2}, {18, 8, 3}}) d.ball(leaf, {8, 6.4, 5}, {LEAF, 0});
        fruit(d, {18, 19, 12}, 5);
    });
    icon(album, "orchardduration", SMALL, [](Drawing& d) {
        fruit(d, {11, 14, 0}, 6);
        glow(d, {8, 11, 9}, {7.4, 14, 9}, 0.8, LAMP, 0.25);
    });
    icon(album, "orchardovercharge", SMALL, [](Drawing& d) {
        fruit(d, {8, 14, 0}, 5);
        bolt(d, {16, 5, 5}, 1.5);
    });
    icon(album, "orchardbattlerooting", SMALL, [](Drawing& d) {
        fiend(d, {11, 13, -9}, 4.6);
        roots(d, 0.5);
    });
    // One picture for the upgrade and for the hits of its explosion, which the statistics list.
    for (auto name : {"orchardbattlerooting2", "orchardbattlerootingexplosion"})
        icon(album, name, SMALL, [](Drawing& d) {
            d.ball({11, 12, 0}, {5, 5, 3}, {FIRE, 0.12, 0.3});
            roots(d, -0.1);
        });
    icon(album, "orchardbattleshield", SMALL, [](Drawing& d) {
        dome(d, 11, 21, 6, PLATE);
        shields(d, 10);
    });
    icon(album, "orchardbattleshield2", SMALL, [](Drawing& d) {
        dome(d, 11, 21, 3.6, PLATE);
        // These arcs lie 3 inside and 3 outside the single arc of the first upgrade, at 10.
        shields(d, 7), shields(d, 13);
    });
});
} // namespace
