// A tree of iron: its bark flakes red, its fruits are lumps of ore.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include "content/map/tile/OreArt.h"
#include <cmath>

namespace {
constexpr Vec3 TIPS[]{{19, 28, 0}, {33, 15, 0}, {50, 10, 0}, {66, 18, 0}, {78, 31, 0}};

void tree(Drawing& d) {
    hangingRock(d, 11, 6);
    rubble(d, 12, 7);
    Ink bark{IRON, -0.12, 0.3}, dark{BARK, 0.02, 0.2};
    Vec3 foot{48, 65, 0}, fork{47, 47, 0};
    for (double x : {30.0, 38.0, 59.0, 68.0}) d.capsule({48, 64, 0}, {x, 70.5, -1}, 3.2, 1, dark); // roots
    d.capsule(foot, fork, 6.2, 4.4, bark);
    int i = 0;
    for (Vec3 tip : TIPS) {
        // The knee lies 62% of the way out but only 45% of the way up, and 2 pixels lower still,
        // so a branch spreads first and then bends upward. For the first tip it is at about (29.6,
        // 40.5).
        Vec3 knee{fork.x + (tip.x - fork.x) * 0.62, fork.y + (tip.y - fork.y) * 0.45 + 2, 1};
        // The count goes up here, before the twigs use it as a seed, so each branch has its own
        // twigs and every second one starts dark.
        d.capsule(fork, knee, 3.3, 2.2, ++i % 2 ? bark : dark);
        d.capsule(knee, tip, 2.2, 0.9, bark);
        for (int k = 0; k < 3; ++k) { // twigs
            // With grain between 0 and 1 the angle lies between 3.1 and 6.2. As y grows downward,
            // that is the upper half of the circle.
            double turn = grain(i, k, 4) * 3.1 + 3.1;
            Vec3 from = knee + (tip - knee) * (0.3 + 0.25 * k);
            d.capsule(from, from + Vec3{std::cos(turn) * 6, std::sin(turn) * 5, -1}, 0.9, 0.5, dark);
        }
    }
    for (int k = 0; k < 26; ++k) // flakes of rust
        d.dot(44 + int(grain(k, 1, 9) * 8), 48 + int(grain(k, 2, 9) * 20), IRON, 3 + int(grain(k, 3, 9) * 3));
}

const Recipe RECIPE([](Album& album) {
    album.picture("tree", 96, 72, tree);
    album.sheet("iron", 20, 20).animation("default", 6, 6).draw([](Drawing& d, double t) {
        // The ore swings by the full 0.7 pixels and the stalk's lower end by half of it, while the
        // top stays fixed, so the fruit seems to hang.
        double sway = std::sin(t * 6.283) * 0.7;
        d.capsule({10, 2, 0}, {10 + sway * 0.5, 6, 0}, 0.7, 0.7, {BARK, 0.1});
        orePiece(d, Ore::Iron, {10 + sway, 11, 2}, 5.6, 5);
    });
});
} // namespace
