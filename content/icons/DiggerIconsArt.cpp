// Icons of gadgets that dig by themselves: robots, extractors and the drilling rig.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// A drill: a cone with a shining thread.
void drill(Drawing& d, Vec3 root, Vec3 way, double length, double thick) {
    // About 1.4 balls for each pixel of length, so they overlap into a cone: length 14 gives 19
    // balls, 0.74 apart. `way` should have length 1, or the drill gets longer or shorter.
    int rings = int(length * 1.4);
    for (int ring = 0; ring < rings; ++ring) {
        double share = double(ring) / rings;
        // Without the lower limit the tip would fade away: with thickness 5.6 the last of 19 balls
        // would have a radius of only 0.29.
        double radius = std::max(0.5, thick * (1 - share));
        d.ball(root + way * (length * share), {radius, radius, radius},
               {STEEL, ring % 3 == 0 ? 0.24 : -0.04, 0.6});
    }
}
// The robot faces left. The body runs from `at` to the right by 0.7 of the size, which is why the
// feet are not centred on `at`. The eye lies just in front of the body's surface.
void robot(Drawing& d, Vec3 at, double size) {
    for (double side : {-0.5, 0.7})
        d.capsule(at + Vec3{side * size, size * 0.6, 0}, at + Vec3{side * size, size * 1.4, 0}, size * 0.24,
                  size * 0.3, {STEEL, 0, 0.4});
    d.capsule(at, at + Vec3{size * 0.7, 0, 0}, size, size * 0.92, {BRASS, 0.04, 0.6});
    drill(d, at + Vec3{-size * 0.8, size * 0.1, 2}, {-1, 0, 0}, size * 1.3, size * 0.7);
    d.ball(at + Vec3{-size * 0.1, -size * 0.2, size + 1}, {size * 0.42, size * 0.42, 1},
           {LAMP, 0.3, 0, true});
}
void spring(Drawing& d, Vec3 foot, double high, int turns) {
    // Rings are stacked upwards from the foot, each in the middle of its share of the height.
    // Height and turns grow together for the stamina icon, so the rings stay about 2.6 apart.
    for (int i = 0; i < turns; ++i)
        d.ring(foot - Vec3{0, high * (i + 0.5) / turns, 0}, {4.6, 1.6}, 0.9, {STEEL, 0.14, 0.7});
}
void grub(Drawing& d, Vec3 foot, double size, double lean) {
    // The square of `ring` bends the grub more towards the head; a `lean` of 0 leaves it straight.
    for (int ring = 0; ring < 5; ++ring)
        d.ball(foot + Vec3{lean * ring * ring * 0.1 * size, -ring * size * 0.8, 0},
               {size * (1 - ring * 0.04), size * 0.9, size}, {BONE, ring % 2 ? 0.04 : 0.18, 0.5});
    // Matches the topmost ring, number 4: its shift is 4 * 4 * 0.1 = 1.6 and its height 3.2.
    // Change the bend and the eyes must follow.
    Vec3 face = foot + Vec3{lean * 1.6 * size, -size * 3.3, 0};
    for (double side : {-0.5, 0.3}) d.dot(int(face.x + side * size), int(face.y), EARTH, 0);
}
void cage(Drawing& d, Vec3 at, double size) {
    // The bars stand closer at the top than at the bottom. Their z of 6 puts them in front of the
    // grub inside, and the rails at 7 lie over the bars.
    for (double side : {-1.0, -0.35, 0.35, 1.0})
        d.capsule(at + Vec3{side * size * 0.8, -size, 6}, at + Vec3{side * size, size, 6}, size * 0.13,
                  size * 0.13, {BRASS, 0.12, 0.6});
    for (double end : {-1.0, 1.0})
        d.capsule(at + Vec3{-size, end * size, 7}, at + Vec3{size, end * size, 7}, size * 0.2, size * 0.2,
                  {BRASS, 0.02, 0.6});
}
void ore(Drawing& d, Vec3 at, double size) {
    // The first spot names the pair type for the whole list; bare braces alone would give the
    // compiler nothing to deduce it from.
    for (auto [x, y] : {std::pair{-0.7, 0.2}, {0.6, 0.4}, {0.0, -0.6}})
        d.ball(at + Vec3{x * size, y * size, 0}, {size * 0.7, size * 0.6, size * 0.5}, {IRON, 0.1, 0.6});
}
void shaft(Drawing& d, double x, double top, double bottom, double wide) {
    for (double side : {-1.0, 1.0})
        d.capsule({x + side * wide, top, 0}, {x + side * wide, bottom, 0}, wide * 0.24, wide * 0.24,
                  {PLATE, 0.04, 0.5});
    // Slanting braces, each as high as it is wide. The last may end up to `wide` below `bottom`:
    // from 1 to 18 with 2.4, it starts at 15.4 and ends at 20.2. `wide` must be above 0, or the
    // loop never ends.
    for (double y = top; y < bottom - wide; y += wide * 2)
        d.capsule({x - wide, y, -1}, {x + wide, y + wide * 2, -1}, wide * 0.16, wide * 0.16,
                  {STEEL, 0.06, 0.4});
}

const Recipe RECIPE([](Album& album) {
    icon(album, "extractor", ROOT, [](Drawing& d) {
        ore(d, {18, 31, 0}, 7);
        grub(d, {18, 24, 2}, 4.4, 0.5);
        cage(d, {18, 18, 0}, 8.5);
    });
    steps(album, "extractorspeed", 3, [](Drawing& d, int step) {
        // The row is centred on x 11: one grub at 11, two at 8 and 14, three at 5, 11 and 17.
        // Neighbours lean in opposite directions.
        for (int worm = 0; worm < step; ++worm)
            grub(d, {11 + (worm - (step - 1) / 2.0) * 6, 16, worm * 2.0}, 2.3, worm % 2 ? -0.6 : 0.6);
    });
    icon(album, "extractorrich", SMALL, [](Drawing& d) { ore(d, {11, 11, 0}, 6.6); });
    icon(album, "extractorunits", SMALL + 1, [](Drawing& d) {
        for (double x : {7.0, 16.0}) grub(d, {x, 15, 0}, 2.2, 0), cage(d, {x, 12, 0}, 4);
    });
    icon(album, "extractordestroyonfinish", SMALL + 1, [](Drawing& d) {
        for (int ray = 0; ray < 9; ++ray) {
            double angle = TURN * ray / 9;
            glow(d, {11.5, 11.5, 0}, {11.5 + std::cos(angle) * 10, 11.5 + std::sin(angle) * 10, 0}, 1, FIRE,
                 0.16);
        }
        ore(d, {11.5, 12, 4}, 4.6);
    });
    icon(album, "drillingrig", ROOT, [](Drawing& d) {
        shaft(d, 18, 2, 17, 5);
        for (double side : {-1.0, 1.0}) drill(d, {18 + side * 7, 19, 0}, {0, 1, 0}, 11, 4.6);
        drill(d, {18, 20, 6}, {0, 1, 0}, 14, 5.6);
        // The beam comes at the highest z to hide the blunt roots of all three drills, at y 19 and
        // 20.
        d.capsule({9, 18, 8}, {27, 18, 8}, 2.6, 2.6, {BRASS, 0.04, 0.6});
    });
    steps(album, "drillingrigspeed", 2, [](Drawing& d, int step) {
        drill(d, {11, 3, 0}, {0, 1, 0}, 13, 4.4);
        // Each step adds a pair of lines further out, 6.5 and then 9.5 from the middle.
        for (int i = 0; i < step; ++i)
            for (double side : {-1.0, 1.0})
                glow(d, {11 + side * (6.5 + i * 3), 4, 0}, {11 + side * (6.5 + i * 3), 10, 0}, 0.7, LAMP);
    });
    steps(album, "drillingrigsides", 2, [](Drawing& d, int step) {
        shaft(d, 11, 1, 18, 2.4);
        for (int i = 0; i < step; ++i)
            for (double side : {-1.0, 1.0}) drill(d, {11 + side * 3, 6 + i * 7.0, 4}, {side, 0, 0}, 7, 2.6);
    });
    icon(album, "drillingrigsidespeed", SMALL, [](Drawing& d) {
        drill(d, {14, 11, 4}, {-1, 0, 0}, 12, 4.4);
        for (double y : {6.0, 11.0, 16.0}) glow(d, {17, y, 0}, {21, y, 0}, 0.7, LAMP);
    });
    icon(album, "drillingrigpull", SMALL, [](Drawing& d) {
        shaft(d, 4, 1, 21, 2.2);
        ore(d, {17, 14, 0}, 3.6);
        arrow(d, {8, 8, 2}, {-1, 0, 0}, LAMP);
        glow(d, {9, 8, 2}, {18, 8, 2}, 0.7, LAMP, 0.2);
    });
    icon(album, "drillingrigwide", SMALL, [](Drawing& d) {
        for (double x : {4.0, 18.0}) drill(d, {x, 4, 0}, {0, 1, 0}, 12, 3.2);
        drill(d, {11, 5, 4}, {0, 1, 0}, 15, 4);
    });
    icon(album, "drillingrigmagnetic", SMALL + 1, [](Drawing& d) {
        // Half a ring, from 3.14 to 6.28, is the upper half. The legs below start at its ends, 7
        // to each side, and complete the horseshoe.
        d.ring({11.5, 11, 2}, {7, 8}, 2, {DANGER, 0.06, 0.5}, 3.14, 6.28);
        for (double side : {-1.0, 1.0})
            d.capsule({11.5 + side * 7, 11, 2}, {11.5 + side * 7, 18, 2}, 2, 2,
                      {side > 0 ? STEEL : DANGER, 0.1, 0.5});
        ore(d, {11.5, 17, 0}, 2.8);
    });

    icon(album, "drillbot", ROOT, [](Drawing& d) { robot(d, {20, 16, 0}, 9); });
    steps(album, "drillbotdrill", 3,
          [](Drawing& d, int step) { drill(d, {17, 10, 0}, {-1, 0, 0}, 11 + step, 3.6 + step * 0.8); });
    steps(album, "drillbotstamina", 2,
          [](Drawing& d, int step) { spring(d, {11, 18, 0}, 10 + step * 3, 4 + step); });
    steps(album, "drillbotcount", 2, [](Drawing& d, int step) {
        // One robot more than the step. Each further one stands to the upper right and 8 deeper,
        // so the first stays in front.
        for (int i = 0; i <= step; ++i) robot(d, {9 + i * 4.5, 11.5 - i * 3.0, -i * 8.0}, 3.6);
    });
    icon(album, "drillbottreats", SMALL, [](Drawing& d) {
        d.capsule({11, 9, 0}, {13, 3, 0}, 0.8, 0.6, {BARK, 0.1, 0.2});
        d.capsule({13, 5, 1}, {18, 3, 1}, 1.8, 0.6, {LEAF, 0.16, 0.3});
        d.ball({11, 13.5, 2}, {6, 6, 4}, {FRUIT, 0.1, 0.8});
    });
    icon(album, "drillbotfearless", SMALL + 1, [](Drawing& d) {
        fiend(d, {17, 7, -6}, 4);
        robot(d, {10, 14, 4}, 4.4);
    });
    icon(album, "drillbotturnaround", SMALL + 1, [](Drawing& d) {
        d.slab({{1, 2}, {4, 2}, {4, 21}, {1, 21}}, 0, 1, {ROCK, 0.1, 0.2});
        // The drill's root is at x 8.8 and its length 5.2, so the tip reaches 3.6, just into the
        // wall that ends at 4.
        robot(d, {12, 14, 4}, 4);
        // The arc passes over the robot from left to right and ends near (19, 7.6), where the
        // arrow takes over and points down.
        d.ring({13, 8, 0}, {6, 4.4}, 0.8, {LAMP, 0.16, 0, true}, 3.3, 6.2);
        arrow(d, {19.4, 9, 2}, {0.2, 0.98, 0}, LAMP);
    });
});
} // namespace
