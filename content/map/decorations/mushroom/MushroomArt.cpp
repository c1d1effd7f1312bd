// Plants of damp layers: groups of mushrooms on floors, shelf mushrooms on walls, threads from ceilings.
#include "content/map/decorations/WallArt.h"
#include <cmath>

namespace {
// A mushroom. Large ones have bright spots.
void mushroom(Drawing& d, double x, double y, double lean, double high, double cap, Material hat,
              double bright = 0.1) {
    double top = x + lean * high;
    // The stem goes first, so that the hat covers its upper end.
    d.capsule({x, y, 0}, {top, y - high, 2}, cap * 0.3 + 0.5, cap * 0.22 + 0.4, {BONE, -0.08});
    // Cuts the ball just below its middle, which leaves a hat. The limit must be lifted
    // afterwards, or it would cut later drawing too.
    d.bottom = y - high + cap * 0.35;
    d.ball({top, y - high + cap * 0.25, 3}, {cap, cap * 0.95, cap}, {hat, bright, 0.25});
    d.bottom = 1e9;
    if (cap < 3) return;
    for (auto [dx, dy] : {std::pair{-0.45, -0.15}, {0.3, -0.35}, {0.5, 0.05}})
        d.dot(int(top + dx * cap), int(y - high + dy * cap), BONE, 6);
}
void shelf(Drawing& d, double x, double y, double size, int way) { // a mushroom that grows out of a wall
    // Limits the ball above and below to get a flat shelf; both limits are reset before the pale
    // lower edge is drawn.
    d.top = y - size * 0.6, d.bottom = y + size * 0.45;
    d.ball({x + way * size * 0.2, y, 2}, {size, size * 0.62, size}, {MUSHROOM, 0.08, 0.2});
    d.top = 0, d.bottom = 1e9;
    for (int i = 0; i < int(size); ++i)
        d.dot(int(x + way * (i * 0.9)), int(y + size * 0.45), BONE, 5 - i / 2);
}

void pelt(Drawing& d, const Wall& wall, int seed) { moss(d, wall, MOSS, 6, 0.8, 0.3, seed); }

void group(Drawing& d, const Wall& wall, int seed) {
    pelt(d, wall, seed);
    // A floor of 24 pixels gets 3 mushrooms, one of 72 gets 7. Each has its own share of the width
    // and moves at most a quarter of it either way, so they keep their order.
    int count = wall.width() / 12 + 1;
    for (int i = 0; i < count; ++i) {
        double share = (i + 0.5 + (grain(i, 1, seed) - 0.5) * 0.5) / count,
               x = 3 + share * (wall.width() - 6);
        // Large and small ones alternate; the random number decides which kind comes first.
        bool isLarge = i % 2 == int(grain(0, 0, seed) * 2);
        double cap = isLarge ? 3.6 + grain(i, 2, seed) * 1.4 : 1.8 + grain(i, 2, seed) * 0.7;
        // The surface of a floor is at y = 12, so the feet stand 2 pixels deep in the moss. This
        // painter suits only floors one tile high.
        mushroom(d, x, 14, (grain(i, 3, seed) - 0.5) * 0.5, cap * 1.35 + grain(i, 4, seed) * 2, cap,
                 grain(i, 5, seed) < 0.7 ? MUSHROOM : FRUIT);
    }
}

// Threads with a bright drop at their ends.
void threads(Drawing& d, const Wall& wall, int seed) {
    pelt(d, wall, seed);
    for (const Wall::Root& root : wall.roots(5, seed + 1)) {
        // Only roots that point down pass, so in a corner the wall gets no threads.
        if (std::sin(root.angle) < 0.5) continue;
        double length = 4 + 7 * root.chance;
        Vec3 tip = blade(d, {root.x, root.y - 2, root.angle, 0}, length, 0.3, 0, BONE, 3);
        d.dot(int(tip.x), int(tip.y), MUSHROOM, 6);
        d.dot(int(tip.x), int(tip.y) - 1, MUSHROOM, 5);
        // Threads longer than 7.5 pixels get a wider drop.
        if (root.chance > 0.5) d.dot(int(tip.x) + 1, int(tip.y), MUSHROOM, 4);
    }
}
// The shelves have fixed places on the wall below the ceiling, so this fits only the shape {{11,
// 9}, {3, 0}}.
void corner(Drawing& d, const Wall& wall, int seed) {
    threads(d, wall, seed);
    shelf(d, 13, 27, 4.5, 1);
    shelf(d, 12, 36, 3, 1);
}
void shelves(Drawing& d, const Wall& wall, int seed) {
    pelt(d, wall, seed);
    int count = wall.height() / 12 + 1;
    for (int i = 0; i < count; ++i) {
        // Spreads the shelves from top to bottom: a height of 24 gives 3 of them, at 5, 12.5 and
        // 20, each up to 2.25 lower at random.
        double y = 5 + (wall.height() - 9) * (i + 0.3 * grain(i, 1, seed)) / std::max(count - 1, 1);
        shelf(d, 11.5, y, 2.6 + 2.6 * grain(i, 2, seed), 1);
    }
}

// Each painter relies on its shape: group needs a floor, threads a ceiling, and shelves rock on
// the left with its surface at x = 12.
const Recipe RECIPE([](Album& album) {
    decoration(album, "ceiling1", {{3}, {3}}, 3, threads);
    decoration(album, "cornerceiling1", {{11, 9}, {3, 0}}, 2, corner);
    decoration(album, "floor1", {{12}}, 4, group);
    decoration(album, "floor2", {{12}, {12}, {12}}, 3, group);
    decoration(album, "wall1", {{9}}, 3, shelves);
    decoration(album, "wall2", {{9, 9}}, 3, shelves);
});
} // namespace
