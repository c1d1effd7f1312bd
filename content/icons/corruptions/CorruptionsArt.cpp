// Icons of corruptions: one team's relic strengthens the other team's monsters in one of these ways.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// The trail always runs to the left, so whatever it follows appears to move right.
void tail(Drawing& d, Vec3 from, double length) {
    glow(d, from, from - Vec3{length, 0, 0}, 0.8, DANGER, 0.1);
}

const Recipe RECIPE([](Album& album) {
    icon(album, "bigwave", ROOT, [](Drawing& d) {
        fiend(d, {9, 15, 0}, 5.4), fiend(d, {27, 15, 0}, 5.4);
        fiend(d, {18, 23, 8}, 8.4);
    });
    icon(album, "fastmonsters", ROOT, [](Drawing& d) {
        // The tails start near the monster's left edge. The middle one is 12 long and the outer
        // two 8. The comparison is exact because 19 has an exact double value.
        for (double y : {14.0, 19.0, 24.0}) tail(d, {15, y, 0}, y == 19 ? 12 : 8);
        fiend(d, {23, 20, 6}, 8.2);
    });
    icon(album, "fastprojectiles", ROOT, [](Drawing& d) {
        // The first tuple sets the types for the whole list, so its numbers are written as
        // doubles.
        for (auto [x, y, size] : {std::tuple{26.0, 10.0, 4.4}, {20.0, 20.0, 3.6}, {29.0, 28.0, 3.2}}) {
            // Tails grow with the shot: size 4.4 gives 11.44, from x 21.6 back to about 10.2.
            for (double off : {-1.6, 1.6}) tail(d, {x - size, y + off, 0}, size * 2.6);
            d.ball({x, y, 4}, {size, size, size}, {SLIME, 0.1, 0.5});
        }
    });
    icon(album, "monsterhealth", ROOT, [](Drawing& d) {
        fiend(d, {18, 16, 2}, 8.6);
        // The strokes cross at (26, 27), at a depth in front of the monster.
        glow(d, {26, 22, 14}, {26, 32, 14}, 1.8, DANGER, 0.2),
            glow(d, {21, 27, 14}, {31, 27, 14}, 1.8, DANGER, 0.2);
    });
    icon(album, "monsterdamage", ROOT, [](Drawing& d) {
        for (int claw = 0; claw < 3; ++claw) {
            double x = 9.0 + claw * 8;
            // A claw is two capsules that share the point (x, 18) and the thickness 2.4 there.
            // Change both together, or a notch appears.
            d.capsule({x + 5, 4, 4}, {x, 18, 4}, 0.6, 2.4, {DANGER, 0.14, 0.4});
            d.capsule({x, 18, 4}, {x - 3, 32, 4}, 2.4, 0.6, {DANGER, 0.06, 0.4});
        }
    });
    icon(album, "stunresistance", ROOT, [](Drawing& d) {
        fiend(d, {18, 21, 2}, 8.4);
        bolt(d, {9, 2, 14}, 1.1), bolt(d, {29, 2, 14}, 1.1);
        // The upper half of an ellipse, with its top at y 8, stands between the monster and the
        // bolts.
        d.ring({18, 21, 12}, {14, 13}, 1.3, {DANGER, 0.16, 0, true}, std::numbers::pi, TURN);
    });
});
} // namespace
