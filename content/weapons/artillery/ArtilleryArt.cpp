// The artillery: a ball with a slot, which rises out of the roof, a mortar in its middle, and a gun on each
// side. Barrels point up and stand on the lower edge of their frame; shots fly to the right.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// Drawn around the centre (28, 28) of its picture. The slot narrows downwards from 16 to 12
// pixels, and the rails on both sides lean in with it. `side` mirrors a part to the left and
// right, here and in the drawings below.
void turret(Drawing& d) {
    d.ball({28, 28, 0}, {22, 22, 18}, {PLATE, -0.04, 0.4});
    d.slab({{20, 3}, {36, 3}, {34, 30}, {22, 30}}, 20, 1.6, {RUBBER, -0.22});
    for (double side : {-1.0, 1.0}) {
        d.capsule({28 + side * 9.5, 8, 20}, {28 + side * 8, 30, 22}, 1.8, 1.8, {TRIM, 0, 0.4});
        for (double y : {20.0, 30.0}) d.ball({28 + side * 15.5, y, 17}, {1.5, 1.5, 1}, {STEEL, 0.1, 0.5});
    }
    d.capsule({20, 31, 22}, {36, 31, 22}, 2.4, 2.4, {TRIM, 0, 0.4});
}

void cog(Drawing& d) {
    // Nine teeth stand 40 degrees apart. Their tips reach 9.5 + 1.5 = 11 pixels from the centre
    // and so stay inside the 24 pixel picture.
    for (int tooth = 0; tooth < 9; ++tooth) {
        double angle = tooth * TURN / 9;
        d.capsule({12, 12, 0}, {12 + std::cos(angle) * 9.5, 12 + std::sin(angle) * 9.5, 0}, 2.4, 1.5,
                  {BRASS, 0, 0.4});
    }
    d.ball({12, 12, 2}, {7, 7, 3}, {BRASS, 0.05, 0.4});
    d.ball({12, 12, 6}, {3, 3, 1}, {STEEL, -0.1, 0.4});
}

// The mortar. Its top slides into the lower part when it fires.
void mortarTop(Drawing& d, int model) {
    // The foot stays at y 33 for all models, and only the muzzle climbs: model 0 is 15 long and
    // ends at y 18, model 5 is 23.5 long and ends at 9.5. A change to the growth has to keep the
    // top inside the 34 pixel frame.
    double wide = 4.2 + model * 0.6, length = 15 + model * 1.7, top = 33 - length;
    d.capsule({12, 33, 0}, {12, top + 2, 0}, wide * 0.84, wide, {STEEL, -0.04, 0.5});
    d.capsule({12 - wide, top + 2, 4}, {12 + wide, top + 2, 4}, 1.7, 1.7, {TRIM, 0.02, 0.5});
    d.ball({12, top + 0.8, 7}, {wide * 0.72, 1.2, 1}, {RUBBER, -0.3});
    // Models 3 to 5 get a second ring, and only model 5 has the fiery stripe.
    if (model > 2)
        d.capsule({12 - wide * 0.9, top + 8, 4}, {12 + wide * 0.9, top + 8, 4}, 1.1, 1.1, {TRIM, 0, 0.4});
    if (model > 4) d.capsule({12, top + 12, 6}, {12, 31, 6}, 1, 1, {FIRE, 0, 0, true});
}

void mortarLower(Drawing& d, int model) {
    // Grows by the same 0.6 per model as the top and is always 1.4 wider on each side, so the top
    // fits into it at every size.
    double wide = 5.6 + model * 0.6;
    d.slab({{12 - wide, 2}, {12 + wide, 2}, {12 + wide + 1, 18}, {12 - wide - 1, 18}}, 4, 2,
           {PLATE, -0.06, 0.4}, {-0.2, 0, 1});
    d.capsule({12 - wide, 3.5, 6}, {12 + wide, 3.5, 6}, 1.5, 1.5, {TRIM, 0, 0.4});
    for (double side : {-1.0, 1.0}) d.ball({12 + side * wide * 0.6, 14, 6}, {1.2, 1.2, 1}, {STEEL, 0.1, 0.5});
}

// The guns. Better ones have more barrels and then wider ones; the last two fire rockets.
void gun(Drawing& d, int model) {
    // The integer division gives one barrel for models 0 and 1, two for 2 and 3, and three for 4.
    // Models 5 and 6 have two wide tubes instead.
    int pipes = 1 + std::min(model, 4) / 2;
    bool rockets = model > 4;
    double length = 12 + model, wide = rockets ? 2.4 : 1.25;
    for (int i = 0; i < (rockets ? 2 : pipes); ++i) {
        // Centres the row on x 8. Three barrels of half width 1.25 stand 2.625 apart, at 5.375, 8
        // and 10.625. The factor 2.1 is slightly more than a full width, which leaves a thin gap
        // between them.
        double x = 8 + (i - ((rockets ? 2 : pipes) - 1) / 2.0) * (wide * 2.1);
        d.capsule({x, 24, double(i)}, {x, 26 - length, double(i)}, wide, wide, {STEEL, 0, 0.5});
        d.ball({x, 25.4 - length, 4.0 + i}, {wide * 0.6, 0.7, 1}, {RUBBER, -0.3});
    }
    // The housing is drawn at the same place for all models and covers the lower ends of the
    // barrels.
    d.slab({{3, 19}, {13, 19}, {12, 27}, {4, 27}}, 5, 1.4, {model > 2 ? PLATE : TRIM, -0.04, 0.4},
           {-0.2, -0.2, 1});
}

// The foot of the mortar. Empty shells fall out of the hatches on its sides.
void mortarBase(Drawing& d) {
    d.slab({{4, 1}, {16, 1}, {18, 10}, {2, 10}}, 2, 1.6, {PLATE, -0.1, 0.4}, {0, -0.2, 1});
    d.capsule({4, 8.5, 6}, {16, 8.5, 6}, 1.2, 1.2, {BRASS, 0, 0.4});
}

void ammoBox(Drawing& d) {
    d.slab({{1, 3}, {27, 3}, {27, 19}, {1, 19}}, 4, 2, {PLATE, -0.08, 0.3}, {-0.2, -0.2, 1});
    d.slab({{0, 1}, {28, 1}, {28, 6}, {0, 6}}, 8, 1.4, {TRIM, 0, 0.4}, {0, -0.6, 1});
    // Three slanted stripes, 7 pixels apart and two dots wide. The integer division moves them
    // right by one pixel for every two rows upwards: the first begins at x 6 in row 15 and at x 9
    // in row 9. The comma makes both dots one statement, so both belong to the loop.
    for (int stripe = 0; stripe < 3; ++stripe)
        for (int y = 9; y < 16; ++y)
            d.dot(6 + stripe * 7 + (15 - y) / 2, y, LAMP, 5),
                d.dot(7 + stripe * 7 + (15 - y) / 2, y, LAMP, 4);
}

void grenade(Drawing& d, int size) {
    // The radius goes from 2.6 for size 0 to 5.6 for size 4, and all parts scale with it. The
    // thick end is the nose on the right; the fins spread at the left.
    double r = 2.6 + size * 0.75;
    d.capsule({9 - r * 0.9, 9, 0}, {9 + r * 0.7, 9, 0}, r * 0.7, r, {BLAST, -0.06, 0.5});
    d.capsule({9, 9 - r * 0.9, 3}, {9, 9 + r * 0.9, 3}, 0.9, 0.9, {TRIM, 0.1, 0.4});
    for (double side : {-1.0, 1.0})
        d.capsule({9 - r * 1.2, 9, -1}, {9 - r * 2, 9 + side * r, -1}, 1, 0.7, {STEEL, 0, 0.4});
}

void flare(Drawing& d, double t) {
    // At the end of the animation the frame stays empty, so no remnant of the flash is left
    // standing.
    if (t >= 1) return;
    d.outlined = false;
    double size = 1 - t * 0.8, x = d.width / 2.0, foot = d.height - 2;
    // Five tongues spread from one foot near the lower edge, where the muzzle is. At the start the
    // middle one is 16 high, its neighbours 12 and the outer ones 8; all shrink towards a fifth of
    // that.
    for (int i = -2; i <= 2; ++i)
        d.capsule({x, foot, 0}, {x + i * 4.2 * size, foot - (16 - std::abs(i) * 4) * size, 0}, 2.6 * size,
                  0.5, {FIRE, 0, 0, true});
    d.capsule({x, foot, 3}, {x, foot - 9 * size, 3}, 2.4 * size, 0.6, {FIRE, 0.28, 0, true});
}

// A streak of light across the fire and beyond it. Its cold colour stands out from the fire.
void slash(Drawing& d, double t) {
    d.outlined = false;
    // The streak opens from 28 to its full 70 pixels on each side by t = 0.3, while it thins out
    // evenly until the end. With the centre at 72, the full reach just fits the 144 pixel frame.
    // The right end lies higher than the left one.
    double reach = 70 * std::min(1.0, 0.4 + t * 2), thick = 3.4 * (1 - t);
    for (double side : {-1.0, 1.0})
        d.capsule({72, 72, 0}, {72 + side * reach, 72 - side * reach * 0.1, 0}, thick, 0.4,
                  {ENERGY, 0.28, 0, true});
}

// The frame sizes belong to the fixed coordinates in the functions above, and the column counts to
// the models they handle: six mortars, seven guns, five grenades. Changing one side means changing
// the other.
const Recipe RECIPE([](Album& album) {
    album.picture("ball", 56, 56, turret);
    album.picture("cog", 24, 24, cog);
    album.sheet("mortar_top", 24, 34).grid(6, 1, [](Drawing& d, int model, int) { mortarTop(d, model); });
    album.sheet("mortar_lower", 24, 20).grid(6, 1, [](Drawing& d, int model, int) { mortarLower(d, model); });
    album.sheet("gun_barrel", 16, 28).grid(7, 1, [](Drawing& d, int model, int) { gun(d, model); });
    album.picture("band", 16, 72, [](Drawing& d) { // six links of the belt, without rounds
        for (int link = 0; link < 6; ++link)
            d.slab(
                {{3, link * 12 + 1.0}, {13, link * 12 + 1.0}, {13, link * 12 + 10.0}, {3, link * 12 + 10.0}},
                0, 1.4, {BRASS, -0.2, 0.3}, {-0.2, 0, 1});
    });
    // There are only five sizes here, while the mortar has six; Artillery::setMortarSize() maps
    // the largest to frame 2.
    album.sheet("band_ammo", 16, 16).grid(5, 1, [](Drawing& d, int size, int) {
        double r = 2.4 + size * 0.7;
        d.capsule({4.5, 8, 2}, {10.5, 8, 2}, r, r * 0.7, {BLAST, -0.06, 0.5});
        d.capsule({5, 8 - r, 5}, {5, 8 + r, 5}, 0.9, 0.9, {TRIM, 0.1, 0.4});
    });
    album.picture("mortar_base", 20, 11, mortarBase);
    album.picture("mortar_hatch", 4, 9,
                  [](Drawing& d) { d.capsule({2, 1.5, 0}, {2, 7.5, 0}, 1.4, 1.4, {STEEL, 0.04, 0.4}); });
    album.picture("ammo_box", 28, 20, ammoBox);
    album.picture("flash_disc", 128, 128, [](Drawing& d) {
        // The centre 63.5 lies between the two middle pixels of 128, which makes the disc
        // symmetrical. Pixels outside the radius get an empty Pixel.
        d.fill([](int x, int y) { return std::hypot(x - 63.5, y - 63.5) < 58 ? pixel(LAMP, 7) : Pixel{}; });
    });
    album.sheet("grenade", 18, 18).grid(5, 1, [](Drawing& d, int size, int) { grenade(d, size); });
    album.sheet("mortar_shell_empty", 14, 14).animation("rotate", 8, 14).draw([](Drawing& d, double t) {
        // The animation covers a whole turn. Half a turn would not close the loop, because the
        // dark spot marks only one end of the shell.
        double c = std::cos(t * TURN) * 4, s = std::sin(t * TURN) * 4;
        d.capsule({7 - c, 7 - s, 0}, {7 + c, 7 + s, 0}, 2, 2, {TEXT, 0.06, 0.5}); // the game tints it
        d.ball({7 + c * 1.15, 7 + s * 1.15, 3}, {1.3, 1.3, 1}, {RUBBER, -0.2});
    });
    album.picture("bullet", 12, 5, [](Drawing& d) {
        d.outlined = false;
        // Thin at the left and thick at the right, as the bullet flies to the right.
        d.capsule({1.5, 2.5, 0}, {9.5, 2.5, 0}, 0.5, 1.6, {FIRE, 0.1, 0, true});
        d.capsule({7, 2.5, 3}, {9.8, 2.5, 3}, 0.8, 1, {FIRE, 0.29, 0, true});
    });
    album.sheet("casing", 5, 3).animation("default", 1).draw([](Drawing& d, double) {
        d.outlined = false;
        // Three rows of five characters fill the 5 by 3 frame exactly.
        d.stamp(0, 0, BRASS, {"57764", "46653", "34432"});
    });
    album.picture("rocket", 16, 9, [](Drawing& d) {
        d.capsule({4, 4.5, 0}, {11, 4.5, 0}, 2, 2, {PLATE, 0.1, 0.5});
        d.capsule({11, 4.5, 1}, {14, 4.5, 1}, 2, 0.6, {DANGER, 0, 0.4});
        for (double side : {-1.0, 1.0})
            d.capsule({4.5, 4.5, 0}, {2, 4.5 + side * 3, 0}, 1, 0.6, {DANGER, -0.1});
    });
    album.sheet("rocket_engine", 16, 8).animation("default", 4, 18).draw([](Drawing& d, double t) {
        d.outlined = false;
        // The flame hangs from the right edge and stretches to the left, between 7.5 and 12.5
        // long. A full sine period per round lets the animation repeat without a jump.
        double length = 10 + std::sin(t * TURN) * 2.5;
        d.capsule({15, 4, 0}, {15 - length, 4, 0}, 2.2, 0.5, {FIRE, -0.08, 0, true});
        d.capsule({15, 4, 2}, {15 - length * 0.5, 4, 2}, 1.4, 0.4, {FIRE, 0.26, 0, true});
    });
    album.sheet("target_marker", 24, 12).animation("default", 8, 10).draw([](Drawing& d, double t) {
        // The ring swings between 7.8 and 10.2 in half width. Its height is 0.36 of that, so it
        // looks like a circle lying on the ground.
        double wide = 9 + std::sin(t * TURN) * 1.2;
        d.ring({12, 6, 0}, {wide, wide * 0.36}, 0.9, {BEACON, 0.2, 0, true});
        d.ball({12, 6, 1}, {1.4, 1, 1}, {BEACON, 0.25, 0, true});
    });
    album.picture("laser_target", 8, 8, [](Drawing& d) {
        d.outlined = false;
        d.ring({4, 4, 0}, {2.8, 2.8}, 0.6, {BEACON, 0.1, 0, true});
        d.ball({4, 4, 1}, {1, 1, 1}, {BEACON, 0.28, 0, true});
    });
    album.sheet("muzzle_flash", 24, 22).animation("default", 4, 30, Once).draw(flare);
    album.sheet("bullet_impact", 28, 28).animation("default", 6, 24, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        d.outlined = false;
        for (int i = 0; i < 6; ++i) { // sparks that fly back to the left
            // The six angles fan out by 1.05 radians, about 60 degrees, to each side of straight
            // left. Both ends of a spark move out by the same t * 8, and the grain depends only on
            // the index, so each spark keeps its own length while it flies.
            double angle = std::numbers::pi + (i - 2.5) * 0.42, near = t * 8,
                   far = 5 + t * 8 + grain(i, 2, 3) * 3;
            d.capsule({18 + std::cos(angle) * near, 14 + std::sin(angle) * near, 0},
                      {18 + std::cos(angle) * far, 14 + std::sin(angle) * far, 0}, 1.5 - t, 0.5,
                      {FIRE, 0.2 - t * 0.3, 0, true});
        }
        // The core has to vanish early: its radii shrink by 7 per unit of time, and the smaller
        // one would drop below zero after about t = 0.57.
        if (t < 0.4) d.ball({18, 14, 2}, {4 - t * 7, 5 - t * 7, 1}, {FIRE, 0.29, 0, true});
    });
    album.sheet("slash", 144, 144).animation("default", 6, 14, Once).draw(slash);
    album.sheet("flames", 40, 32).animation("default", 8, 16, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int i = 0; i < 7; ++i) {
            // The middle tongue is the highest with 20, the outer ones have 8. The sine starts at
            // 0.2 of its half period, so the fire is already burning in the first frame; it peaks
            // near t = 0.375 and dies down to zero.
            double high = (20 - std::abs(i - 3) * 4.0) * std::sin((0.2 + t * 0.8) * std::numbers::pi),
                   x = 8 + i * 4;
            // Lets each tongue flicker between 0.5 and 1.1 of its height, shifted by its index so
            // that they do not move in step.
            high *= 0.8 + 0.3 * std::sin(i * 2.3 + t * 14);
            // A capsule is 3 pixels thick at its foot even when its height is almost nothing, so
            // dying tongues are left out instead of staying as blobs.
            if (high < 1.5) continue;
            d.capsule({x, 29, 0}, {x + std::sin(t * 9 + i) * 2, 29 - high, 0}, 3, 0.6, {FIRE, -0.1, 0, true});
            d.capsule({x, 30, 2}, {x, 30 - high * 0.5, 2}, 1.8, 0.5, {FIRE, 0.24, 0, true});
        }
    });
});
} // namespace
