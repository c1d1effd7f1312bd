// Icons of the charges that blast rock, and of their upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// Draws the charges as a lying drum with two bands and a lamp, and adds what tells the icons
// apart: sparks around it, rock beside or under it, or a second drum. The drum's half width is
// `reach + thick`, which the sparks and the rock have to be placed around.
void drum(Drawing& d, Vec3 at, double reach, double thick) {
    d.capsule({at.x - reach, at.y, at.z}, {at.x + reach, at.y, at.z}, thick, thick, {BLAST, 0.04, 0.6});
    for (double side : {-1.0, 1.0})
        d.capsule({at.x + side * reach, at.y - thick * 0.8, at.z + 3},
                  {at.x + side * reach, at.y + thick * 0.8, at.z + 3}, thick * 0.22, thick * 0.22,
                  {STEEL, 0.06, 0.6});
    glow(d, {at.x, at.y - thick * 1.15, at.z + 2}, {at.x, at.y - thick * 1.2, at.z + 2}, thick * 0.36, LAMP,
         0.3);
}
void sparks(Drawing& d, Vec3 at, double from, double to, int count) {
    for (int i = 0; i < count; ++i) {
        // The quarter turn makes the first spark point straight up; the others follow at equal
        // angles.
        double angle = TURN * i / count - TURN / 4;
        Vec3 way{std::cos(angle), std::sin(angle), 0};
        glow(d, at + way * from, at + way * to, 0.8, FIRE, 0.22);
    }
}
void rock(Drawing& d, double left, double top, double right, double bottom) {
    d.slab({{left, top}, {right, top}, {right, bottom}, {left, bottom}}, 0, 1.4, {ROCK, 0.1, 0.2});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "blastmining", ROOT, [](Drawing& d) {
        sparks(d, {18, 19, 0}, 12, 16, 12);
        drum(d, {18, 20, 2}, 5, 7);
    });
    steps(album, "blastminingradius", 3, [](Drawing& d, int step) {
        // Sparks must start outside the drum. At step 3 they start at 6.5 and the drum reaches
        // 6.0; at step 1 it is 5.5 against 4.8.
        sparks(d, {11, 9.5, 0}, 5 + step * 0.5, 7 + step * 0.8, 8);
        drum(d, {11, 10, 2}, 1 + step * 0.6, 3.2);
    });
    icon(album, "blastminingpack", SMALL, [](Drawing& d) {
        drum(d, {8, 8, 0}, 2.2, 3.6);
        // In front of the first drum, whose lower edge is at y 11.6, close to this one's lamp.
        drum(d, {14, 16, 6}, 2.2, 3.6);
    });
    icon(album, "blastminingstickycharge", SMALL + 1, [](Drawing& d) {
        rock(d, 16, 2, 22, 21);
        // Two strands spread from behind the drum to the rock's face at x 16; move both together.
        for (double side : {-1.0, 1.0})
            d.capsule({9, 12, 0}, {16, 12 + side * 5, 1}, 1.3, 1, {RUBBER, 0.14, 0.5});
        drum(d, {8, 12, 3}, 2, 3.8);
    });
    icon(album, "blastminingexplodeonimpact", SMALL + 1, [](Drawing& d) {
        rock(d, 2, 17, 21, 22);
        for (double x : {7.0, 11.5, 16.0}) glow(d, {x, 1, 0}, {x, 4, 0}, 0.6, LAMP, 0.1);
        drum(d, {11.5, 11, 3}, 2, 3.6);
        for (double side : {-1.0, 1.0})
            glow(d, {11.5 + side * 6, 16, 4}, {11.5 + side * 9, 13, 4}, 0.8, FIRE, 0.25);
    });
});
} // namespace
