// A crooked tree in a tub of its Kolv's metal; and what it does at night: roots like a fist, and shields made
// of half a fruit.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
// One full turn in radians. A sine of t * TURN has the same value at t = 0 and t = 1, so a looped
// animation closes without a jump.
constexpr double TURN = 2 * std::numbers::pi;
// The size is that of the room between the shredder and the lowest arch of the Kolv's hall.
constexpr int WIDTH = 32, HEIGHT = 25;
// Indexed by the kolv number from 0 to 3, while the picture names count from 1: "kolv1" gets
// BRASS. Both loops in RECIPE run to 4 and rely on four entries here.
constexpr Material TUBS[] = {BRASS, STEEL, PLATE, DOME};

void fruitAt(Drawing& d, Vec3 at, double size) {
    d.ball(at, {size, size * 1.05, size}, {FRUIT, 0.06, 0.8});
    d.capsule(at + Vec3{0, -size, 1}, at + Vec3{size * 0.5, -size * 1.5, 1}, 0.6, 0.4, {BARK, 0.1});
}

// The tree. Its leaves stir; under an overcharge they shine.
void tree(Drawing& d, double t, Material tub, bool isOvercharged, bool isRipe) {
    // A ripe tree shakes by up to 1.1 pixels to each side, a growing or overcharged one by 0.5.
    double sway = std::sin(t * TURN) * (isRipe ? 1.1 : 0.5);
    d.slab({{7, 18}, {25, 18}, {23, 24.4}, {9, 24.4}}, 4, 1.2, {tub, 0, 0.5}, {-0.1, -0.2, 1});
    d.capsule({7, 18, 6}, {25, 18, 6}, 1.1, 1.1, {TRIM, 0.06, 0.4});
    d.capsule({15, 18, 0}, {13.4, 13.6, 0}, 1.9, 1.5, {BARK, 0.04});
    // The sway is added to the upper ends of the trunk and the branch only, so their lower ends
    // stay joined to the wood that stands fixed in the tub.
    d.capsule({13.4, 13.6, 0}, {18 + sway * 0.5, 9, 0}, 1.5, 1.1, {BARK, 0.06});
    d.capsule({13.6, 13, 0}, {9 + sway * 0.4, 10, 0}, 1, 0.8, {BARK, 0.02});
    for (auto [x, y, size] : {std::tuple{7.0, 9.4, 3.6},
                              {12.0, 5.6, 4.2},
                              {18.6, 5.0, 4.2},
                              {24.0, 8.6, 3.6},
                              {15.6, 8.4, 3.4}}) {
        // High leaves swing further than low ones: with a sway of 1.1, the clump at y = 5 moves by
        // 0.76 pixels and the one at y = 9.4 by 0.45.
        Vec3 at{x + sway * (1 - y / 16), y, 3 + size};
        d.ball(at, {size, size * 0.8, size * 0.8}, {LEAF, isOvercharged ? 0.16 : -0.02, 0});
        // The glow reaches this far beyond the leaves on each side: a clump with a half width of
        // 3.6 gets a halo of 4.8.
        constexpr double HALO_WIDTH = 1.2;
        if (isOvercharged)
            d.ball({at.x, at.y, 0}, {size + HALO_WIDTH, size * 0.8 + HALO_WIDTH, 0.5}, {LAMP, 0.1, 0, true});
    }
    if (!isOvercharged) return;
    for (int light = 0; light < 5; ++light) {
        // Each light runs a fifth of the cycle ahead of the one before it. At t = 0.9 light 1 has
        // passed the top and is back at 0.1, low and large; on its way up it shrinks from 1.4 to
        // 0.3.
        double rise = std::fmod(t + light * 0.2, 1);
        d.ball({5.0 + light * 5.4, 12 - rise * 11, 14}, {1.1 * (1 - rise) + 0.3, 1.1 * (1 - rise) + 0.3, 1},
               {LAMP, 0.25, 0, true});
    }
}

// The roots: a fist that grows out of the ground and then closes.
void fist(Drawing& d, double grown, double shut) {
    for (int finger = 0; finger < 5; ++finger) {
        // The side runs from -1 through 0 to 1 in steps of a half, which puts the feet at x = 7,
        // 11.5, 16, 20.5 and 25. The middle finger is shorter than the others.
        double side = (finger - 2) / 2.0, length = grown * (finger == 2 ? 19 : 24);
        Vec3 foot{16 + side * 9, 32, std::abs(side) * 6}, last = foot;
        for (int i = 1; i <= 5; ++i) {
            // An open finger bows outwards and bends back a little near its tip; a shut one curls
            // inwards. The rightmost, with its foot at 25, ends near 28.4 when open and at 17 when
            // shut. The middle one has side 0 and stays straight.
            double up = i / 5.0, out = side * (5 * std::sin(up * 2.4) * (1 - shut) - 8 * shut * up * up);
            Vec3 next{foot.x + out, 32 - up * length, foot.z};
            d.capsule(last, next, 2.3 - up * 1.5, 2 - up * 1.5, {BARK, 0.06 - up * 0.03, 0.2});
            last = next;
        }
        // Leaves sit on the tips only while the roots are nearly full grown, so they come late in
        // "grow" and go early in "shrink".
        if (grown > 0.8) d.ball(last + Vec3{side, 0, 2}, {1.5, 1.1, 1}, {LEAF, 0.08});
    }
}

void half(Drawing& d, double glint, double shrunk) {
    // The top follows the height, so the stalk and leaf sink with the fruit as it shrinks: from y
    // = 6 at full size to 12.5 when fully shrivelled.
    double wide = 21 * (1 - shrunk * 0.35), high = 13 * (1 - shrunk * 0.5), top = 19 - high;
    d.capsule({25, top + 1, 0}, {27, top - 3, 0}, 1.2, 0.9, {BARK, 0.08});
    d.ball({31, top - 1.6, 2}, {4.6, 1.9, 1}, {LEAF, 0.08}, -0.25);
    // Cuts the ball off at its middle to leave half a fruit. The limit must be lifted again before
    // the rim is drawn, as that lies at 19.6.
    d.bottom = 19;
    d.ball({25, 19, 0}, {wide, high, 12}, {FRUIT, 0.02 + glint * 0.15 - shrunk * 0.2, 0.9});
    d.bottom = 1e9;
    d.capsule({25 - wide + 2, 19.6, 8}, {25 + wide - 2, 19.6, 8}, 1, 1, {BONE, 0.1, 0.2});
}

// ---- the HUD: a sapling that fills from its foot up ----
void sapling(Album& album, const char* name, Material crown, int bright) {
    album.picture(name, 10, 14, [=](Drawing& d) {
        for (int y = 8; y < 14; ++y) d.dot(4, y, BARK, 5), d.dot(5, y, BARK, 4);
        d.fill([=](int x, int y) {
            // The distance from the middle of the crown, as a share of its radius of 4.6. The left
            // inner part is one step brighter: at (3, 4) the share is 0.35, at (3, 3) it is 0.48
            // and stays plain.
            double far = std::hypot((x - 4.5) / 4.6, (y - 4.6) / 4.6);
            return far < 1 ? pixel(crown, far < 0.45 && x < 5 ? bright + 1 : bright) : Pixel{};
        });
    });
}

// The names given here are used as plain strings elsewhere: OrchardRoot restarts "grow", "catch"
// and "shrink", and OrchardShield "hit" and "shrivel". A name must be changed in both places.
const Recipe RECIPE([](Album& album) {
    auto& plant = album.sheet("plant", WIDTH, HEIGHT);
    for (int kolv = 0; kolv < 4; ++kolv)
        for (auto state : {"growing_", "overcharged_", "fruit_"}) {
            // The first letter alone tells the states apart, so a new state needs an initial of
            // its own.
            bool isOvercharged = state[0] == 'o', isRipe = state[0] == 'f';
            plant.animation(state + ("kolv" + std::to_string(kolv + 1)), 6, 6, isRipe ? Once : Loop)
                .draw([=](Drawing& d, double t) { tree(d, t, TUBS[kolv], isOvercharged, isRipe); });
        }
    album.sheet("fruit", 16, 16).animation("shine", 8, 14, Once).draw([](Drawing& d, double t) {
        fruitAt(d, {8, 9, 0}, 3.8);
        // The glint is left out at both ends of the animation, so the fruit looks plain before and
        // after it.
        if (t > 0 && t < 1) d.capsule({4 + t * 7, 6, 9}, {6 + t * 5, 12, 9}, 0.7, 0.5, {LAMP, 0.3, 0, true});
    });
    album.picture("leaf", 6, 6, [](Drawing& d) {
        d.stamp(0, 0, LEAF, {"..67..", ".6776.", "67765.", "66554.", ".544..", "......"});
    });
    for (int kolv = 0; kolv < 4; ++kolv) // for the hint: the tree in each kind of tub
        album.picture("kolv" + std::to_string(kolv + 1) + "/orchard_tutpic", WIDTH, HEIGHT, [=](Drawing& d) {
            tree(d, 0, TUBS[kolv], false, true);
            // tree() draws no fruit even when ripe, as the fruit has its own sheet; the hint has
            // to add one.
            fruitAt(d, {23, 10.5, 20}, 3.8);
        });
    auto& root = album.sheet("root", 32, 34);
    root.animation("grow", 8, 14, Once).draw([](Drawing& d, double t) { fist(d, 0.1 + t * 0.9, 0); });
    // Starts in the pose in which "grow" ends, and ends in the one from which "shrink" starts. The
    // three poses must keep matching, or the roots would jump.
    root.animation("catch", 5, 18, Once).draw([](Drawing& d, double t) { fist(d, 1, t); });
    root.animation("shrink", 7, 14, Once).draw([](Drawing& d, double t) {
        if (t < 1) fist(d, 1 - t * 0.9, 1 - t);
    });
    auto& shield = album.sheet("shield", 50, 24);
    shield.animation("default", 1).draw([](Drawing& d, double) { half(d, 0, 0); });
    shield.animation("hit", 5, 20, Once).draw([](Drawing& d, double t) {
        // Half a sine wave: the shield is squeezed by up to 0.15 in the middle and has its full
        // size again at the end, while the glint fades.
        half(d, 1 - t, 0.15 * std::sin(t * TURN / 2));
    });
    shield.animation("shrivel", 6, 14, Once).draw([](Drawing& d, double t) { half(d, 0, t); });
    album.sheet("burst", 64, 64).animation("default", 9, 16, Once).draw([](Drawing& d, double t) {
        for (int chip = 0; chip < 16 && t < 1; ++chip) {
            double angle = chip * TURN / 16 + grain(chip, 1, 7),
                   far = (8 + 20 * grain(chip, 2, 7)) * std::sqrt(t);
            // The root lets the chips start fast and slow down: at t = 0.25 they are already
            // halfway. The square of t then pulls them down by up to 8 pixels.
            Vec3 at{32 + std::cos(angle) * far, 32 + std::sin(angle) * far + t * t * 8, 0};
            double size = (1 - t) * (2 + 2 * grain(chip, 3, 7));
            if (size > 0.4)
                d.capsule(at, at + Vec3{std::cos(angle) * 4, std::sin(angle) * 4, 0}, size, size * 0.3,
                          {BARK, 0.1, 0.2});
        }
        if (t < 0.5) d.ball({32, 32, 9}, {14 * (0.6 + t), 14 * (0.6 + t), 4}, {LAMP, 0.2 - t * 0.3, 0, true});
    });
    // The three share one outline, so a partly shown sapling fits exactly over another.
    sapling(album, "hud_shade", PANEL, 2), sapling(album, "hud_growing", LEAF, 5),
        sapling(album, "hud_eating", FRUIT, 5);
    album.sheet("hud_ripe", 10, 14).animation("default", 8, 8).draw([](Drawing& d, double t) {
        d.stamp(2, 3, FRUIT, {".66.", "6765", "6554", ".44."});
        d.stamp(6, 1, FRUIT, {".6.", "675", ".4."});
        if (t > 0.6) d.dot(t > 0.8 ? 7 : 3, t > 0.8 ? 1 : 4, LAMP, 7); // the ripe fruit glistens
    });
    album.picture("slot", 6, 4,
                  [](Drawing& d) { d.stamp(0, 0, PANEL, {".2222.", "211112", "211112", ".2222."}); });
    album.picture("charge", 6, 4,
                  [](Drawing& d) { d.stamp(0, 0, FRUIT, {".6666.", "675554", "655554", ".4444."}); });
    album.picture("blocked", 6, 4,
                  [](Drawing& d) { d.stamp(0, 0, PANEL, {"4....4", ".4444.", ".4444.", "4....4"}); });
});
} // namespace
