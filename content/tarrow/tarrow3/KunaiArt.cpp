// Pictures of the jumper's blades, hook and chain, and of their blasts and marks. Things that fly are painted
// pointing up.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// Joins two capsules at the widest point, 55% of the way from tip to end, where the first ends
// with the radius the second starts with. For the kunai, tip 2 and end 8 put it at y = 2 + 6 *
// 0.55 = 5.3.
void leaf(Drawing& d, double x, double tip, double end, double wide, Ink ink) {
    double belly = tip + (end - tip) * 0.55;
    d.capsule({x, tip, 0}, {x, belly, 1}, 0.45, wide, ink);
    d.capsule({x, belly, 1}, {x, end, 0}, wide, 0.5, ink);
}

// Four points around (middle, middle). `turn` counts in quarter turns, so 0.5 would set the points
// on the diagonals.
void star(Drawing& d, double middle, double reach, double turn, Ink ink) {
    for (int i = 0; i < 4; ++i) {
        // With sine for x and minus cosine for y, angle 0 points up and grows clockwise. `side`
        // lies 0.5 radians further on, so each point gets a shorter stub on one side only, which
        // makes the star look as if it spins.
        double angle = (i + turn) * TURN / 4, side = angle + 0.5;
        Vec3 heart{middle, middle, 1};
        Vec3 tip{middle + std::sin(angle) * reach, middle - std::cos(angle) * reach, 0};
        Vec3 hollow{middle + std::sin(side) * reach * 0.45, middle - std::cos(side) * reach * 0.45, 0.5};
        d.capsule(heart, tip, reach * 0.3, 0.4, ink);
        d.capsule(heart, hollow, reach * 0.26, 0.6, ink);
    }
}

// Shapes are centred by hand: 3.5 is the middle of a picture 7 wide, 22 of one 44 wide. If a size
// changes, these numbers must change too. In the animations, `t` runs from 0 at the start to 1 at
// the end.
const Recipe RECIPE([](Album& album) {
    album.picture("kunai", 7, 13, [](Drawing& d) {
        leaf(d, 3.5, 2, 8, 1.35, {STEEL, 0.22, 0.7});
        d.capsule({3.5, 8, 0}, {3.5, 10.6, 0}, 0.65, 0.65, {FIRE, 0.05});
    });
    // Has the size of "kunai" and the same leaf, 0.4 longer at both ends and a little wider, so
    // that it covers the blade when laid over it.
    album.picture("kunai_blink", 7, 13, [](Drawing& d) {
        d.outlined = false;
        leaf(d, 3.5, 1.6, 8.4, 1.7, {LAMP, 0.35, 0, true});
    });
    album.picture("shuriken", 17, 17, [](Drawing& d) {
        star(d, 8.5, 6.6, 0, {STEEL, 0.2, 0.7});
        d.ball({8.5, 8.5, 4}, {1.4, 1.4, 1}, {LAMP, 0.25, 0, true});
    });
    album.picture("hook", 13, 13, [](Drawing& d) {
        d.capsule({6.5, 10.5, 0}, {6.5, 4, 0}, 0.9, 0.9, {STEEL, 0.15, 0.6});
        // `side` mirrors the prong: each goes out and up from the shaft, then bends back down to a
        // thin point.
        for (int side : {-1, 1}) {
            d.capsule({6.5, 5, 1}, {6.5 + side * 3.6, 3.4, 1}, 0.9, 0.8, {STEEL, 0.2, 0.6});
            d.capsule({6.5 + side * 3.6, 3.4, 1}, {6.5 + side * 4, 7, 1}, 0.8, 0.4, {STEEL, 0.24, 0.6});
        }
        d.capsule({6.5, 4, 1}, {6.5, 1.6, 1}, 0.8, 0.4, {STEEL, 0.24, 0.6});
    });
    // The names must fit the path that `KunaiCarrier::dress` builds from "carrier-" and the colour
    // id, such as "carrier-color0". `player` is captured by value, so each picture keeps its own
    // number.
    for (int player = 0; player < 4; ++player)
        album.picture("carrier-color" + std::to_string(player), 13, 21, [player](Drawing& d) {
            leaf(d, 6.5, 2, 12, 2.5, {BRASS, 0.14, 0.6});
            d.capsule({6.5, 3.5, 4}, {6.5, 10, 4}, 0.5, 0.6, {BRASS, -0.2});
            d.ring({6.5, 15, 1}, {1.9, 1.9}, 0.75, {STEEL, 0.2, 0.5});
            for (int side : {-1, 1})
                d.capsule({6.5, 12.6, 3}, {6.5 + side * 3.6, 16.5, 2}, 1, 0.6, {PLAYER[player], 0.1});
        });
    album.sheet("rocket_flames", 17, 22).animation("default", 4, 18).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int side : {-1, 1}) {
            // One whole sine wave per round, so the last frame leads back into the first. The ends
            // move between y = 11 and 19, and the shift by `side` keeps the two flames out of
            // step.
            double x = 8.5 + side * 3.4, end = 15 + 4 * std::sin((t + side * 0.2) * TURN);
            d.capsule({x, 2, 0}, {x + side * 1.4, end, 0}, 2.3, 0.5, {FIRE, 0.16, 0, true});
            d.capsule({x, 2, 2}, {x + side * 0.6, end * 0.6, 2}, 1.3, 0.4, {LAMP, 0.3, 0, true});
        }
    });
    // A piece of the chain, which is repeated: a link from the side, and one from above.
    album.picture("chain", 6, 3, [](Drawing& d) {
        // Columns 1 and 2 of the upper and lower row, with the two dots at x = 0 and 3 below, form
        // a ring around a gap: the link from the side.
        for (int x = 0; x < 4; ++x)
            for (int y : {0, 2})
                if (x == 1 || x == 2) d.dot(x, y, STEEL, y ? 3 : 5);
        d.dot(0, 1, STEEL, 5), d.dot(3, 1, STEEL, 4);
        // The link from above is just two dots. It fills the columns up to the right edge, so the
        // next copy joins without a gap.
        d.dot(4, 1, STEEL, 6), d.dot(5, 1, STEEL, 5);
    });
    album.picture("sonar", 104, 104, [](Drawing& d) {
        d.outlined = false;
        d.ring({52, 52, 0}, {46, 46}, 1, {BEACON, 0.3, 0, true});
        d.ring({52, 52, 0}, {36, 36}, 0.7, {BEACON, 0.05, 0, true});
    });
    // An arrowhead that points right, not up: its tip is at (5, 3), and its arms end at (2, 0) and
    // (2, 6).
    album.picture("aim", 7, 7, [](Drawing& d) {
        for (int i = 0; i < 4; ++i)
            for (int y : {3 - i, 3 + i}) d.dot(5 - i, y, LAMP, 6);
    });
    album.picture("mark_stick", 11, 11, [](Drawing& d) {
        for (int x : {0, 10})
            for (int y : {0, 10})
                for (int i = 0; i < 3; ++i) {
                    // `std::abs` lets one formula serve both ends: for 0 it gives 0, 1, 2, and for
                    // 10 it gives 10, 9, 8. So each corner gets two arms of three dots that run
                    // inwards.
                    d.dot(x, std::abs(y - i), LAMP, 6);
                    d.dot(std::abs(x - i), y, LAMP, 6);
                }
    });
    // The two halves meet at (3, 0) and (3, 6) and form the outline of a diamond.
    album.picture("mark_glance", 7, 7, [](Drawing& d) {
        for (int i = 0; i < 4; ++i)
            for (int side : {-1, 1}) d.dot(i, 3 + side * i, LAMP, 5), d.dot(6 - i, 3 + side * i, LAMP, 5);
    });
    album.sheet("kunaithrow", 30, 18)
        .animation("none", 1)
        .draw([](Drawing&, double) {})
        .animation("kunaithrow", 5, 24, Once)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            double far = 9 + t * 14, size = 1.7 * (1 - t);
            // The streak thins out as it flies, and from about t = 0.85 nothing is painted.
            if (size < 0.25) return;
            d.capsule({far - 6 * (1 - t), 9, 0}, {far + 4, 9 + t, 0}, 0.4, size,
                      {TEXT, 0.2 - t * 0.3, 0, true});
            for (int side : {-1, 1})
                d.capsule({far - 5, 9 + side * 2.0, 0}, {far, 9 + side * (3 + t * 3), 0}, 0.3, size * 0.5,
                          {TEXT, -t * 0.3, 0, true});
        });
    // A blast into the rock on the right: bright cracks spread in it, and smoke flies back.
    album.sheet("burst", 44, 44).animation("default", 8, 24, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        double grown = std::min(1.0, t * 3), rest = 1 - t;
        for (int i = 0; i < 5; ++i) {
            // Five cracks fan out by up to 0.84 radians around the right, the odd ones shorter.
            // They are fully grown at t = 1/3. From t = 0.3 their inner ends move outwards too, so
            // that they fade from the middle.
            double angle = (i - 2) * 0.42, reach = (i % 2 ? 10 : 15) * grown,
                   from = 12 * std::max(0.0, t - 0.3);
            if (from < reach)
                d.capsule({22 + std::cos(angle) * from, 22 + std::sin(angle) * from, 2},
                          {22 + std::cos(angle) * reach, 22 + std::sin(angle) * reach, 2}, 1.7 * rest, 0.4,
                          {LAMP, 0.3 - t * 0.5, 0, true});
        }
        for (int i = 0; i < 7; ++i) {
            // The fan of smoke is centred on the left, opposite the cracks. `i % 3` spreads the
            // puffs over three distances.
            double angle = std::numbers::pi + (i - 3) * 0.4, far = 3 + grown * (7 + i % 3 * 3.0) + t * 3;
            double size = 2.3 * rest * (1 - i % 2 * 0.3);
            if (size > 0.4)
                d.ball({22 + std::cos(angle) * far, 22 + std::sin(angle) * far, 0}, {size, size, 1},
                       {SMOKE, 0.15 - t * 0.2, 0, true});
        }
        if (t < 0.25) d.ball({22, 22, 4}, {5 - t * 8, 5 - t * 8, 1}, {TEXT, 0.3, 0, true});
    });
    album.sheet("star_burst", 96, 96).animation("default", 9, 20, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        // Grows fast at first and slows down: at t = 0.5 it is already 0.75.
        double grown = 1 - (1 - t) * (1 - t), rest = 1 - t;
        for (int i = 0; i < 4; ++i) {
            // The rays turn by up to 1.1 radians while they spread. They reach at most 44 from the
            // centre at 48, which keeps them inside the picture. At t = 0.5, `to` is 36 and `from`
            // about 14.5.
            double angle = i * TURN / 4 + grown * 1.1, to = 12 + 32 * grown,
                   from = 8 + (to - 8) * std::max(0.0, t - 0.35) / 0.65; // shrinks to nothing by the end
            d.capsule({48 + std::cos(angle) * from, 48 + std::sin(angle) * from, 2},
                      {48 + std::cos(angle + 0.25) * to, 48 + std::sin(angle + 0.25) * to, 2},
                      3.6 * rest + 0.3, 0.5, {LAMP, 0.3 - t * 0.4, 0, true});
        }
        for (int i = 0; i < 14; ++i) {
            double angle = i * TURN / 14, far = 10 + grown * (20 + i % 3 * 6.0),
                   size = 5 * rest * (1 - i % 2 * 0.3);
            if (size > 0.5)
                d.ball({48 + std::cos(angle) * far, 48 + std::sin(angle) * far, 0}, {size, size, 1},
                       {SMOKE, 0.12 - t * 0.2, 0, true});
        }
        // A flash in the middle that shrinks from radius 13 to about 6 and is gone after the first
        // third.
        if (t < 0.3) d.ball({48, 48, 5}, {13 - t * 24, 13 - t * 24, 1}, {TEXT, 0.3, 0, true});
    });
});
} // namespace
