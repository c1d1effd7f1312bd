// Larger icons for the panels of the hall: Tarrows, main gadgets, game modes, difficulties and some
// monsters.
#include "content/icons/Icons.h"
#include "content/map/tile/OreArt.h"
#include <cmath>

namespace {
// Paints the 32 by 32 pixel pictures for choices in the hall and for some monsters. Each painter
// works around the middle column, MID, and often draws a part twice with side -1 and 1 for
// symmetry. Lower z values hold what lies behind, such as wings, legs and handles, and higher ones
// hold faces and eyes. RECIPE passes each painter with its full name to choice, which stores it as
// a plain picture.
constexpr int SIZE = 32;
constexpr double MID = 16;

// The name is stored as given, so callers must include the "loadout_" or "monster_" prefix
// themselves.
void choice(Album& album, const std::string& name, const Paint& paint) {
    album.picture(name, SIZE, SIZE, paint);
}

// ---- Tarrows: each is recognised by what it carries ----

void face(Drawing& d, Vec3 at, double size, Material suit) {
    d.ball(at, {size, size * 0.95, size * 0.8}, {suit, 0.05, 0.25});
    // The dark visor lies in front of the head, and the eyes at 1.3 of the size lie in front of
    // the visor. That order holds for the sizes used here, 7 to 10.
    d.ball(at + Vec3{0, size * 0.16, size * 0.9}, {size * 0.7, size * 0.46, 1}, {RUBBER, -0.3});
    for (double side : {-1.0, 1.0}) {
        Vec3 eye = at + Vec3{side * size * 0.28, size * 0.06, size * 1.3};
        // The fixed 0.4 keeps the eyes of small heads thick enough to see: the radius is 1.24 at
        // size 7 and 1.6 at size 10.
        glow(d, eye, eye + Vec3{0, size * 0.16, 0}, size * 0.12 + 0.4, LAMP, 0.29);
    }
}
void driller(Drawing& d) {
    for (double side : {-1.0, 1.0}) {
        d.capsule({MID + side * 11, 15, -2}, {MID + side * 11.4, 21, -2}, 3, 2.6, {STEEL, 0.06, 0.5});
        // Each flame starts below its steel tank and narrows from 2 to 0.5.
        d.capsule({MID + side * 11.4, 24, -3}, {MID + side * 11.4, 28, -3}, 2, 0.5, {FIRE, 0.1, 0, true});
    }
    face(d, {MID, 16, 4}, 10, PLAYER[0]);
    d.ball({MID, 6, 8}, {3, 1.8, 2}, {TRIM, 0.05, 0.4});
}
void puller(Drawing& d) {
    // At z -4 the ring lies behind coat and head, so it shows only around them.
    d.ring({MID, 14, -4}, {12.5, 12.5}, 1.3, {STEEL, 0.1, 0.5});
    d.slab({{12, 17}, {20, 17}, {24, 31}, {8, 31}}, 0, 2, {PLAYER[2], 0});
    face(d, {MID, 14, 6}, 7.4, PLAYER[2]);
    d.ball({27, 22, 8}, {3.6, 3.6, 3}, {ENERGY, 0.16, 0.8});
}
void jumper(Drawing& d) {
    for (double side : {-1.0, 1.0})
        d.slab({{MID + side * 6, 20}, {MID + side * 14, 8}, {MID + side * 14.6, 10}, {MID + side * 8, 22}}, 9,
               0.6, {STEEL, 0.1, 0.7}, {-0.4, -0.4, 1});
    d.capsule({12, 9, 2}, {3, 6, 2}, 2, 0.8, {PLAYER[3], 0.1});
    d.capsule({MID, 20, 0}, {MID, 27, 0}, 4, 3, {PLAYER[1], -0.05});
    face(d, {MID, 13, 4}, 7, PLAYER[1]);
    // The arc covers 5.6 of the 6.28 radians in a turn, so the ring stays open at the bottom,
    // towards the head.
    d.ring({MID, 4, 2}, {3, 3}, 0.9, {STEEL, 0.1, 0.5}, 2.2, 7.8);
}
void climber(Drawing& d) {
    for (double side : {-1.0, 1.0})
        for (int low = 0; low < 2; ++low) {
            // Each side has two arms. The right upper one rises from (21, 15) to its elbow at
            // (27.5, 7) and drops to a hand at (29.6, 13); the lower one hangs down to (27, 28).
            Vec3 shoulder{MID + side * 5, low ? 20.0 : 15.0, 2},
                elbow{MID + side * 11.5, low ? 19.0 : 7.0, 1},
                hand{MID + side * (low ? 11 : 13.6), low ? 28.0 : 13.0, 3};
            d.capsule(shoulder, elbow, 2, 1.6, {PLAYER[3], -0.05}),
                d.capsule(elbow, hand, 1.5, 1.5, {PLAYER[3], 0.05});
            d.ball(hand, {2.6, 2.1, 2}, {STEEL, 0.06, 0.4});
        }
    // Comes at a higher z than the shoulders, which disappear behind the head.
    face(d, {MID, 17, 5}, 8, PLAYER[3]);
}

// ---- gadgets ----

void bow(Drawing& d, Material material) {
    // As y runs down, the angles from half a turn to a full one give the upper half of the
    // ellipse. It peaks at y 6 and meets the ground line, y 27, at x 2.5 and 29.5.
    d.ring({MID, 27, 0}, {13.5, 21}, 1.4, {material, 0.2, 0, true}, std::numbers::pi, TURN);
}
void smallKolv(Drawing& d) {
    // Cuts the ball at its centre, which leaves a half dome. The limit must be lifted again before
    // the trim, whose lower edge reaches y 28.3, and for whatever the caller draws next.
    d.bottom = 27;
    d.ball({MID, 27, 0}, {7.5, 8.5, 5}, {DOME, 0, 0.5});
    d.bottom = 1e9;
    d.capsule({8, 27, 6}, {24, 27, 6}, 1.3, 1.3, {TRIM, 0.04, 0.4});
}

// ---- difficulties, shown as monsters' skulls ----

void fiends(Drawing& d, int count) {
    // The first place is the front one, so a single monster stands in the middle. Three places
    // allow a count of 3 at most.
    constexpr Vec3 PLACES[] = {{16, 20, 8}, {7, 13, 2}, {25, 13, 2}};
    double size = count == 1 ? 7.5 : 5.6;
    for (int i = 0; i < count; ++i) fiend(d, PLACES[i], size);
}

// ---- monsters ----

void walker(Drawing& d) {
    for (int spine = 0; spine < 5; ++spine) {
        // The five spines run from -2.9 to -1.22 radians, from the left over the top of the back.
        // They start inside the body's outline, so the body drawn in front hides their roots.
        double angle = -2.9 + spine * 0.42;
        d.capsule({15 + std::cos(angle) * 9, 17 + std::sin(angle) * 8, 0},
                  {15 + std::cos(angle) * 14, 17 + std::sin(angle) * 13.5, 0}, 2.2, 0.5, {SHELL, 0.16, 0.4});
    }
    d.ball({15, 16, 2}, {11, 9.6, 8}, {HIDE, 0.04, 0.25});
    d.ball({17, 24, 4}, {9, 4.4, 6}, {HIDE, -0.06, 0.2});
    for (int tooth = 0; tooth < 4; ++tooth)
        d.capsule({12.0 + tooth * 3.6, 23, 14}, {12.3 + tooth * 3.6, 19.4, 14}, 1.2, 0.4, {BONE, 0.25});
    // The pupil sits one pixel to the right of the eye's centre, so the monster looks to the
    // right.
    d.ball({20, 13, 10}, {3.6, 3.6, 1}, {RUBBER, -0.2}),
        d.ball({21, 13, 12}, {2.2, 2.2, 1}, {DANGER, -0.1, 0, true});
}
void flyer(Drawing& d) {
    // The last vector changes sign with side, so the wings face apart and are shaded differently.
    // Their inner ends lie behind the body.
    for (double side : {-1.0, 1.0})
        d.slab({{MID + side * 5, 16},
                {MID + side * 13, 4},
                {MID + side * 15, 6},
                {MID + side * 12, 19},
                {MID + side * 6, 20}},
               -2, 1, {SHELL, 0.1}, {side * 0.3, -0.3, 1});
    d.ball({MID, 15, 2}, {7, 7, 6}, {HIDE, 0.04, 0.25});
    d.ball({MID, 23, 4}, {5.4, 4.6, 4}, {SLIME, 0.06, 0.5});
    d.ball({18, 14, 8}, {3, 3, 1}, {BONE, 0.2}), d.ball({19, 14, 10}, {1.8, 1.8, 1}, {DANGER, -0.1, 0, true});
}
void mucker(Drawing& d) {
    // The legs stay at z 0, so that the body covers their upper ends.
    for (double x : {8.0, 14.0, 21.0}) d.capsule({x, 20, 0}, {x - 0.6, 29, 0}, 2.4, 2, {HIDE, -0.08});
    d.ball({14, 18, 2}, {10.5, 7.6, 6}, {HIDE, 0.02, 0.25});
    d.ball({12, 12, 5}, {9.4, 6, 5}, {SLIME, 0.05, 0.6});
    // Two strands run down from the slime on the back, in front of the body.
    for (double x : {6.0, 17.0}) d.capsule({x, 13, 10}, {x, 19, 10}, 1.4, 1.8, {SLIME, 0.05, 0.5});
    d.ball({24, 18, 6}, {5.4, 4.6, 4}, {HIDE, 0.08, 0.2}),
        d.capsule({27, 20.4, 9}, {29, 21, 9}, 2.4, 2.2, {CLOTH, 0.2});
    d.ball({24.6, 15.8, 11}, {1.4, 1.4, 1}, {DANGER, 0, 0, true});
}
void rockman(Drawing& d) {
    d.slab({{5, 10}, {12, 4}, {24, 5}, {28, 13}, {25, 25}, {8, 26}}, 2, 3.4, {STEEL, -0.16}, {-0.2, -0.2, 1});
    d.slab({{11, 9}, {25, 9}, {26, 14}, {12, 15}}, 7, 1.4, {STEEL, -0.06}, {0, -0.3, 1});
    // The eyes sit at y 15.6, just below the brow, whose lower edge lies at 14 to 15.
    for (double x : {16.0, 22.5}) glow(d, {x, 15.6, 12}, {x + 1.6, 15.6, 12}, 1.1, LAMP, 0.2);
    // Both fists use the same outline, shifted and not mirrored.
    for (double x : {7.0, 25.0})
        d.slab({{x - 5, 20}, {x + 3, 19}, {x + 5, 28}, {x - 4, 30}}, 8, 2, {STEEL, 0}, {-0.3, -0.3, 1});
}

const Recipe RECIPE([](Album& album) {
    choice(album, "loadout_tarrow1", driller), choice(album, "loadout_tarrow2", puller);
    choice(album, "loadout_tarrow3", jumper), choice(album, "loadout_tarrow4", climber);

    choice(album, "loadout_shield", [](Drawing& d) { bow(d, ENERGY), smallKolv(d); });
    choice(album, "loadout_repellent", [](Drawing& d) {
        // The angles 3.5 and 5.93 lie evenly around three quarters of a turn, so both arcs are
        // centred straight above the dome.
        for (double far : {9.0, 13.0})
            d.ring({MID, 18, -2}, {far, far}, 0.8, {SLIME, 0.1, 0, true}, 3.5, 5.93);
        smallKolv(d);
        // The nozzle widens downward and its foot overlaps the top of the dome at y 18.5.
        d.capsule({MID, 14, 2}, {MID, 19, 2}, 2, 3, {BRASS, 0, 0.4});
    });
    choice(album, "loadout_orchard", [](Drawing& d) {
        d.capsule({MID, 29, 0}, {MID, 16, 0}, 2.6, 1.6, {BARK, 0.05});
        for (Vec3 leaf : {Vec3{9, 12, 2}, {23, 12, 2}, {16, 8, 3}, {16, 15, 4}})
            d.ball(leaf, {7, 5.6, 5}, {LEAF, 0});
        // At z 10 and more the fruit lies beyond the foremost leaf, which reaches 4 + 5 = 9.
        for (Vec3 fruit : {Vec3{9, 14, 10}, {22, 10, 10}, {16, 17, 12}})
            d.ball(fruit, {2.2, 2.2, 2}, {FRUIT, 0.1, 0.7});
    });
    choice(album, "loadout_droneyard", [](Drawing& d) {
        for (Vec3 at : {Vec3{16, 9, 4}, {8, 21, 2}, {24, 21, 3}}) {
            d.capsule(at + Vec3{-6, -3.4, 0}, at + Vec3{6, -3.4, 0}, 0.9, 0.9, {GLASS, 0.1, 0.5});
            d.ball(at, {4, 3.4, 3}, {PLATE, 0.02, 0.5}),
                d.ball(at + Vec3{0, 0.6, 5}, {1.5, 1.5, 1}, {ENERGY, 0.2, 0, true});
        }
    });

    choice(album, "loadout_relichunt", [](Drawing& d) {
        for (int side = 0; side < 3; ++side) { // a stone on its point
            // Three columns of facets, 6 pixels wide, cover x 7 to 25. Their lean runs from -1
            // through 0 to 1, so the left, middle and right ones catch the light differently.
            double left = 7 + side * 6, right = left + 6, lean = side - 1.0;
            d.slab({{MID, 3}, {right, 13}, {left, 13}}, 2, 0, {RELIC, 0.18, 0.5}, {lean, -0.5, 0.8});
            d.slab({{MID, 30}, {right, 13}, {left, 13}}, 2, 0, {RELIC, 0.02, 0.3}, {lean, 0.4, 0.8});
        }
    });
    choice(album, "loadout_prestige", [](Drawing& d) { // a cup
        // The handles are whole rings behind the cup, which hides their inner halves.
        for (double side : {-1.0, 1.0}) d.ring({MID + side * 8, 11, -1}, {4, 5}, 1.2, {BRASS, 0.05, 0.5});
        d.slab({{8, 4}, {24, 4}, {21, 17}, {11, 17}}, 2, 2, {BRASS, 0.08, 0.7}),
            d.capsule({MID, 17, 1}, {MID, 25, 1}, 1.6, 1.6, {BRASS, 0, 0.5});
        d.capsule({10, 28, 3}, {22, 28, 3}, 2, 2, {BARK, 0, 0.3}),
            d.ball({MID, 10, 8}, {2.6, 2.6, 1}, {COBALT, 0.1, 0.8});
    });
    choice(album, "loadout_assignments", [](Drawing& d) { // a list, half done
        d.slab({{7, 3}, {25, 3}, {25, 30}, {7, 30}}, 0, 1.2, {BONE, 0.1}),
            d.capsule({12, 3, 4}, {20, 3, 4}, 1.6, 1.6, {STEEL, 0.05, 0.5});
        for (int line = 0; line < 3; ++line) {
            // Only the first two lines get a tick. A tick starts two rows above its line, so both
            // use the same spacing of 7.
            if (line < 2) d.stamp(9, 9 + line * 7, SLIME, {"....4", "4..4.", ".44..", "....."});
            for (int x = 15; x < 23; ++x) d.dot(x, 11 + line * 7, BARK, 2);
        }
    });
    choice(album, "loadout_versus", [](Drawing& d) {
        for (double side : {-1.0, 1.0}) {
            Material team = PLAYER[side < 0 ? 0 : 2];
            d.bottom = 28;
            d.ball({MID + side * 9.4, 28, 0}, {6.4, 8, 4}, {team, 0, 0.4});
            d.bottom = 1e9;
            // Each sword starts on its own team's side and ends across the middle, so the two
            // cross.
            d.capsule({MID + side * 9, 16, 2}, {MID - side * 7, 4, 2}, 1.1, 0.7, {STEEL, 0.1, 0.7});
            d.capsule({MID + side * 9.4, 12, 4}, {MID + side * 5, 17, 4}, 1, 1, {team, 0.05, 0.4});
        }
    });

    choice(album, "loadout_diff0", [](Drawing& d) { // a cup of something warm
        d.ring({22, 20, 0}, {4, 4}, 1.1, {CLOTH, 0.1}),
            d.slab({{8, 13}, {21, 13}, {20, 27}, {9, 27}}, 2, 2, {CLOTH, 0.08});
        for (double x : {11.0, 15.0, 19.0})
            d.capsule({x, 10, 0}, {x + 1.4, 4, 0}, 0.9, 0.5, {SMOKE, 0.2, 0, true});
    });
    // The number in the name is also the number of monsters. Level 0 has its own picture, as
    // fiends would draw nothing for it.
    for (int hard = 1; hard <= 3; ++hard)
        choice(album, "loadout_diff" + std::to_string(hard), [=](Drawing& d) { fiends(d, hard); });
    choice(album, "loadout_pet0", [](Drawing& d) { // no pet: an empty bowl
        // Keeps only the lower half of the ball as the bowl. The limit is reset before the dark
        // opening, which starts at y 14.4 and would lose its upper part.
        d.top = 17;
        d.ball({MID, 16, 0}, {11, 10, 6}, {BRASS, 0, 0.5});
        d.top = 0;
        d.ball({MID, 17, 8}, {10.4, 2.6, 1}, {RUBBER, -0.1});
    });

    choice(album, "monster_walker", walker), choice(album, "monster_flyer", flyer);
    choice(album, "monster_mucker", mucker), choice(album, "monster_rockman", rockman);
});
} // namespace
