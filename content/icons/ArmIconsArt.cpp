// Icons of the fourth Tarrow and of its upgrades.
#include "content/icons/Icons.h"
#include <cmath>

namespace {
// A fist that points to the lower right.
void fist(Drawing& d, Vec3 at, double size) {
    // The arm comes from the upper left, as y grows downwards, and starts 2 deeper than the fist
    // so that it lies behind it.
    d.capsule(at - Vec3{size * 1.9, size * 1.9, 2}, at, size * 0.55, size * 0.65, {STEEL, 0.04, 0.4});
    d.ball(at, {size, size, size}, {BRASS, 0.08, 0.5});
    // Three knuckles, at 45 degrees and half a radian to each side. Their z is raised by `size`,
    // which puts them on the front of the ball.
    for (double turn : {-0.5, 0.0, 0.5}) {
        double angle = TURN / 8 + turn;
        Vec3 knuckle = at + Vec3{std::cos(angle) * size * 0.8, std::sin(angle) * size * 0.8, size};
        d.ball(knuckle, {size * 0.34, size * 0.34, 1}, {BRASS, 0.22, 0.4});
    }
}

void frenzy(Drawing& d, int step) {
    fist(d, {11.5, 11.5, 4}, 3.6 + step * 0.4);
    // One more ray than the step, fanned around 45 degrees. Dividing by 2.0 keeps the fan centred
    // for odd steps: step 1 gives -0.25 and +0.25.
    for (int i = 0; i < step + 1; ++i) {
        double angle = TURN / 8 + (i - step / 2.0) * 0.5;
        Vec3 from{11.5 + std::cos(angle) * 7, 11.5 + std::sin(angle) * 6, 8};
        glow(d, from, from + Vec3{std::cos(angle) * 2, std::sin(angle) * 1.4, 0}, 0.7, FIRE, 0.25);
    }
}
void agility(Drawing& d, int step) {
    // Three ghosts at most: the third lies at x 4.7 and ends at 1.3, while a fourth, at 2.1 with
    // radius 3.4, would cross the left edge.
    for (int i = std::min(step, 3); i > 0; --i) // earlier positions, as a trail
        d.ball({12.5 - i * 2.6, 12 - i * 1.2, -double(i)}, {3.4, 3.4, 1}, {CLOTH, -0.05 * i});
    fist(d, {13.5, 12, 4}, 3.6);
}
void momentum(Drawing& d, int step) {
    fist(d, {11, 10.5, 4}, 3.4);
    // The arc grows with the step but never closes: at step 4 it runs from 0.6 to 6.0, short of
    // the full 6.28.
    d.ring({11, 10, 0}, {8.4, 8}, 0.8 + step * 0.18, {BEACON, 0.1, 0, true}, 0.6, 1.8 + step * 1.05);
}
void stride(Drawing& d, int step) {
    double reach = 5 + step * 1.2;
    d.ball({9, 10, 4}, {4.6, 4.2, 4}, {HIDE, 0.1, 0.25});
    for (double side : {-1.0, 1.0}) {
        Vec3 claw{11 + reach, 10 + side * 6, 2};
        d.capsule({9, 10 + side * 2, 0}, claw, 1.4, 1, {STEEL, 0.06, 0.4});
        d.ball(claw, {1.9, 1.9, 2}, {BRASS, 0.1, 0.4});
    }
    for (int i = 0; i < step; ++i) glow(d, {1, 6.0 + i * 4, 0}, {3.4, 6.0 + i * 4, 0}, 0.6, TEXT, 0);
}

void climber(Drawing& d, Material hide) {
    for (double side : {-1.0, 1.0})
        for (double low : {-1.0, 1.0}) {
            // `side` mirrors the limb about x 18 and `low` picks the upper or lower pair, with
            // claws at y 6 or 32.
            Vec3 elbow{18 + side * 13, 19 + low * 5, -2}, claw{18 + side * 13.5, 19 + low * 13, 0};
            d.capsule({18 + side * 7, 19 + low * 3, -2}, elbow, 2.6, 2.2, {hide, -0.08});
            d.capsule(elbow, claw, 2, 1.8, {STEEL, 0.06, 0.4});
            d.ball(claw, {3, 2.8, 2}, {BRASS, 0.1, 0.4});
        }
    d.ball({18, 20, 4}, {11.4, 10.4, 9}, {hide, 0.05, 0.25});
    d.ball({18, 13, 10}, {6.4, 3.2, 4}, {STEEL, 0.08, 0.4});
    // The dark face must lie in front of the body, whose front is at z 13, and behind the eyes at
    // z 20.
    d.ball({18, 19, 15}, {7.6, 4.4, 1}, {RUBBER, -0.3});
    for (double eye : {14.2, 21.8}) glow(d, {eye, 18, 20}, {eye, 20, 20}, 1.5, LAMP, 0.29);
}

const Recipe RECIPE([](Album& album) {
    // The first colour has the plain name, the others a number from 1 on. `colour` is captured by
    // value, so each icon keeps its own index.
    for (size_t colour = 0; colour < std::size(PLAYER); ++colour)
        icon(album, colour == 0 ? "tarrow4" : "tarrow4_color" + std::to_string(colour), ROOT,
             [=](Drawing& d) { climber(d, PLAYER[colour]); });
    steps(album, "tarrow4punch", 4, frenzy);
    steps(album, "tarrow4flexible", 4, agility);
    steps(album, "tarrow4ramping", 4, momentum);
    steps(album, "tarrow4speed", 3, stride);
});
} // namespace
