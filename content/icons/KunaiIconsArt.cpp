// Icons of the third Tarrow's upgrades, for its blades and its chain.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// A blade, drawn from its tip backward.
void blade(Drawing& d, Vec3 tip, Vec3 way, double size, double bright = 0.12) {
    // All lengths are multiples of size along way, so way should be about 1 long. A blade of size
    // 1.5 is widest 5.1 pixels behind its tip, and its grip ends 12 pixels behind it.
    Vec3 belly = tip - way * (size * 3.4), end = tip - way * (size * 5), grip = tip - way * (size * 8);
    d.capsule(belly, tip, size, 0.4, {STEEL, bright, 0.6});
    d.capsule(belly, end, size, 0.6, {STEEL, bright, 0.6});
    d.capsule(end, grip, size * 0.42, size * 0.42, {FIRE, 0.04});
}
// Close to the square root of one half, which keeps the length at about 1, as blade expects.
constexpr Vec3 DOWN_RIGHT{0.71, 0.71, 0};

void star(Drawing& d, Vec3 at, double reach) {
    for (int i = 0; i < 4; ++i) {
        // Four points a quarter turn apart, turned by about 20 degrees so that they don't stand
        // upright.
        double angle = i * TURN / 4 + 0.35;
        d.capsule(at, at + Vec3{std::cos(angle) * reach, std::sin(angle) * reach, -1}, reach * 0.32, 0.5,
                  {STEEL, 0.14, 0.7});
    }
    d.ball(at + Vec3{0, 0, 5}, {reach * 0.2, reach * 0.2, 1}, {LAMP, 0.25, 0, true});
}
// Odd links are brighter and one step further forward, which makes neighbours look threaded
// through each other.
void links(Drawing& d, Vec3 from, int count) {
    for (int i = 0; i < count; ++i)
        d.ring(from + Vec3{i * 2.8, i * 1.9, double(i % 2)}, {2, 1.4}, 0.65,
               {STEEL, 0.1 + i % 2 * 0.12, 0.5});
}
void ore(Drawing& d, Vec3 at, double size) { d.ball(at, {size, size * 0.9, size}, {IRON, 0.12, 0.4}); }

void sharp(Drawing& d, int step) {
    blade(d, {16.5, 15.5, 2}, DOWN_RIGHT, 1.5 + step * 0.3);
    for (int i = 0; i < step; ++i) {
        // The sparks fan out around 45 degrees, the way the blade points. One spark lies exactly
        // on that line; two lie 0.35 radians to either side.
        double angle = TURN / 8 + (i - (step - 1) / 2.0) * 0.7;
        Vec3 from{16.5 + std::cos(angle) * 2.2, 15.5 + std::sin(angle) * 2.2, 8};
        glow(d, from, from + Vec3{std::cos(angle) * 1.8, std::sin(angle) * 1.8, 0}, 0.6, LAMP, 0.25);
    }
}
// Blade 0 leads, and each one behind it is darker and deeper: at level 3 the brightness falls from
// 0.16 through 0.09 and 0.02 to -0.05.
void quick(Drawing& d, int step) {
    for (int i = 0; i <= step; ++i)
        blade(d, {18.0 - i * 3.2, 13.0 - i * 0.6 + i % 2 * 3.0, -double(i) * 3}, {1, 0.12, 0}, 1.35,
              0.16 - i * 0.07);
}
void echo(Drawing& d, int step) {
    blade(d, {9.5, 9.5, 3}, DOWN_RIGHT, 1.4);
    // Draws one arc more than the level, with radii 4, 6.9 and 9.8. As y runs down, angles from
    // -0.2 to 1.8 face the lower right, where the ore lies.
    for (int i = 0; i <= step; ++i)
        d.ring({9.5, 9.5, 0}, {4.0 + i * 2.9, 4.0 + i * 2.9}, 0.7, {BEACON, 0.24 - i * 0.06, 0, true}, -0.2,
               1.8);
    ore(d, {17, 15, 1}, 1.9);
}
// Ring and star grow together, the ring faster, so the star stays inside it at both levels.
void pocket(Drawing& d, int step) {
    d.ring({11, 10, -2}, {6.4 + step, 6.0 + step}, 0.9, {FIRE, 0.1, 0, true});
    star(d, {11, 10, 2}, 5 + step * 0.8);
}
void tow(Drawing& d, int step) {
    links(d, {3.5, 4, 0}, 4);
    // The first lump lies nearest the chain's end, and further ones follow to the left.
    for (int i = 0; i < step; ++i) ore(d, {16.2 - i * 5.4, 12.8 + (i % 2) * 1.6, 3}, 2.7);
}

const Recipe RECIPE([](Album& album) {
    steps(album, "tarrow3kunaidamage", 4, sharp);
    steps(album, "tarrow3kunaicooldown", 3, quick);
    steps(album, "tarrow3sonar", 2, echo);
    steps(album, "tarrow3shurikenstrength", 2, pocket);
    steps(album, "tarrow3carry", 3, tow);
    icon(album, "tarrow3shuriken", SMALL, [](Drawing& d) { star(d, {11, 11, 2}, 8.4); });
    icon(album, "tarrow3preview", SMALL, [](Drawing& d) {
        blade(d, {8.5, 8, 2}, DOWN_RIGHT, 1.3);
        // These dots descend towards the rock and the two after it climb away again, which shows a
        // bounce.
        for (int i = 0; i < 3; ++i) d.dot(10 + i * 2, 10 + i * 2, TEXT, 6);
        d.capsule({2, 18, 0}, {20, 18, 0}, 1.4, 1.4, {ROCK, 0.1});
        for (int i = 0; i < 2; ++i) d.dot(18 + i * 2, 14 - i * 2, TEXT, 6);
    });
    icon(album, "tarrow3rocket", SMALL, [](Drawing& d) {
        blade(d, {11, 2.5, 2}, {0, -1, 0}, 2.2);
        // The middle flame reaches y 20, while the outer ones spread sideways and stop at 17.76.
        for (double side : {-1.6, 0.0, 1.6})
            glow(d, {11 + side, 15, 4}, {11 + side * 1.5, 20.0 - std::abs(side) * 1.4, 4}, 0.9, FIRE, 0.25);
    });
});
} // namespace
