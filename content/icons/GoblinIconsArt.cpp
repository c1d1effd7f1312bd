// Icons of the goblins and of their upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Paints goblin faces, alone or in groups, and the picks and ore they work with. The painters for
// levels take a step from 1 up, which sets how many faces or lumps appear, while the two plain
// icons need no step. Groups are drawn from the rear forward, so the large leader comes last and
// overlaps the others.
void face(Drawing& d, Vec3 at, double size, bool isDigger = false) {
    for (double side : {-1.0, 1.0})
        d.capsule(at + Vec3{side * size * 0.7, 0, -1}, at + Vec3{side * size * 2.1, -size * 0.7, -1},
                  size * 0.5, size * 0.16, {LEAF, side < 0 ? 0.25 : 0.1, 0.2});
    d.ball(at, {size, size * 0.92, size * 0.7}, {LEAF, 0.15, 0.25});
    if (isDigger)
        d.ball(at + Vec3{0, -size * 0.45, 2}, {size * 1.2, size * 0.66, size * 0.6}, {BRASS, 0.12, 0.5});
    for (double side : {-1.0, 1.0}) {
        // A helmet reaches forward to 2 + 0.6 of the size, so eyes at size + 2 stay in front of it
        // at every size.
        Vec3 eye = at + Vec3{side * size * 0.42, size * 0.12, size + 2};
        d.ball(eye, {size * 0.36, size * 0.4, 1}, {RUBBER, -0.3});
        glow(d, eye + Vec3{0, 0, 2}, eye + Vec3{0, size * 0.1, 2}, size * 0.15, LAMP, 0.28);
    }
}
void pick(Drawing& d, Vec3 from, Vec3 to) {
    d.capsule(from, to, 0.9, 0.8, {BARK, 0.15});
    // The handle's direction turned by a quarter, so the head always stands square to it. A handle
    // from (4, 18) to (15, 6) gives (5.04, 4.62), half the length of the head.
    Vec3 across{-(to.y - from.y) * 0.42, (to.x - from.x) * 0.42, 1};
    d.capsule(to - across, to + across, 1, 1, {STEEL, 0.2, 0.5});
}

void kin(Drawing& d, int step) {
    // One place for each level: the count given to steps for kin must not exceed this list.
    constexpr Vec3 PLACES[] = {{11, 12, 6}, {5, 7, 0}, {17, 7, 0}, {11, 4.4, -4}};
    for (int i = step; i > 0; --i) face(d, PLACES[i - 1], i == 1 ? 4.2 : 2.5);
}
void miner(Drawing& d, int step) {
    pick(d, {4, 18, 0}, {15, 6, 0});
    // Lumps run from right to left at x 16, 11 and 6. Their lower edges end above row 20, where
    // steps puts its lights.
    for (int i = 0; i < step; ++i)
        d.ball({16.0 - i * 5, 15.0 + (i % 2) * 1.6, 6}, {2.2, 2, 1.6}, {IRON, 0.15, 0.4});
}
void squad(Drawing& d, int step) {
    // Level 1 skips this loop and shows the leader alone. Every number above 2 gets x 17, so a
    // fourth goblin would need a place of its own.
    for (int i = step; i > 1; --i) face(d, {i == 2 ? 5.0 : 17.0, 7, 0}, 2.6, true);
    face(d, {11, 12, 6}, 4, true);
}
void clear(Drawing& d) {
    pick(d, {4, 18, 0}, {14, 7, 0});
    for (int i = 0; i < 6; ++i) {
        // Six rays, 60 degrees apart, leave a gap of 3 pixels around their centre; the first runs
        // from x 18 to 20.4.
        double angle = TURN * i / 6;
        glow(d, {15 + std::cos(angle) * 3, 14 + std::sin(angle) * 3, 6},
             {15 + std::cos(angle) * 5.4, 14 + std::sin(angle) * 5.4, 6}, 0.7, BEACON, 0.2);
    }
}
void unasked(Drawing& d) {
    d.ball({11, 15, 0}, {8.4, 4.8, 2}, {EARTH, 0.1});
    d.ball({11, 15, 3}, {6.4, 3.2, 1}, {RUBBER, -0.4});
    d.bottom = 16;
    face(d, {11, 11, 6}, 3.8, true);
}

const Recipe RECIPE([](Album& album) {
    steps(album, "tarrow4goblins", 4, kin);
    steps(album, "tarrow4goblinmining", 3, miner);
    steps(album, "tarrow4squad", 3, squad);
    icon(album, "tarrow4goblinclear", SMALL, clear);
    icon(album, "tarrow4squadauto", SMALL, unasked);
});
} // namespace
