// Icons of the first and third Tarrow, the first Kolv, the laser, the artillery, the shield and the relic
// hunt.
#include "content/icons/Icons.h"
#include "content/map/tile/OreArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
void drill(Drawing& d, int step) {
    // The half-width grows from 3.55 at step 1 to 5.2 at step 4.
    double wide = 3 + step * 0.55;
    constexpr Material BITS[] = {STEEL, BRASS, CRYSTAL, BLAST}; // the same colours as on the Tarrow
    // Steps count from 1, and the table has four colours, so the recipe must not ask for more than
    // four steps.
    Material bit = BITS[step - 1];
    d.capsule({4.5, 4.5, 0}, {7.5, 7.5, 0}, wide * 0.8, wide * 0.9, {BRASS, 0, 0.4});
    d.capsule({8.6, 8.6, 3}, {17.6, 17, 3}, wide, 0.5, {bit, 0.08, 0.6});
    // The samples are close enough that neighbouring dots lie less than a pixel apart, so the
    // groove has no holes.
    for (double along = 0.1; along < 0.85; along += 0.01) { // the groove
        // A wave across the bit's axis, which shrinks with 1 - along just as the cone narrows.
        double angle = along * 17, off = std::sin(angle) * wide * (1 - along);
        // Keeps only the half of each winding that would face the viewer. With these numbers two
        // strokes remain, at about 0.28 to 0.46 and 0.65 to 0.83 of the length.
        if (std::cos(angle) > 0)
            d.dot(int(8.6 + along * 9 - off * 0.7), int(8.6 + along * 8.4 + off * 0.7), bit, 2);
    }
}

void jet(Drawing& d, int step) {
    d.capsule({11, 3.5, 2}, {11, 8, 2}, 3.6, 3, {STEEL, 0.06, 0.5});
    d.capsule({8, 9, 4}, {14, 9, 4}, 1.4, 1.4, {TRIM, 0, 0.4});
    // The outer flame grows by 1.5 a step and the bright core by 0.8, so the core stays the
    // shorter one: 12.3 against 14 at step 1, 14.7 against 18.5 at step 4.
    d.capsule({11, 11, 0}, {11, 12.5 + step * 1.5, 0}, 2.6, 0.6, {FIRE, -0.08, 0, true});
    d.capsule({11, 10.6, 2}, {11, 11.5 + step * 0.8, 2}, 1.6, 0.5, {FIRE, 0.25, 0, true});
    for (double x : {4.0, 18.0}) glow(d, {x, 7, 0}, {x, 9.0 + step * 1.6, 0}, 0.7, TEXT, 0);
}

void load(Drawing& d, int step) {
    d.capsule({11, 0.6, 0}, {11, 5, 0}, 0.8, 0.8, {ROPE, 0.1});
    // The angles run on past a full turn: from the top over the right and the bottom to the left,
    // which leaves the hook open at the upper left.
    d.ring({11, 7, 1}, {2.3, 2.3}, 1, {STEEL, 0.1, 0.5}, 4.7, 9.6);
    // Filled in this order: the large piece in front, then left, right, and the one behind. There
    // is one place for each of the four steps.
    constexpr Vec3 PLACES[4] = {{11, 14, 4}, {5.8, 15, 2}, {16.2, 15, 2}, {11, 10.6, 1}};
    for (int i = 0; i < step; ++i) orePiece(d, Ore::Iron, PLACES[i], i ? 2.7 : 3.5, i + 3);
}

// Upgrades of the third Tarrow, a jumper: they alternately improve its hold on walls and its jumps.
void leap(Drawing& d, int step) {
    constexpr int FEWEST_ARROWS = 2;
    // Steps 1 and 3 show the wall, brighter at step 3. Steps 2 and 4 show three and four
    // arrowheads instead.
    if (step % 2)
        d.slab({{14.5, 1}, {21, 1}, {21, 19}, {14.5, 19}}, 0, 1.2, {ROCK, step > 1 ? 0.2 : 0.05, 0.3});
    else
        for (int i = 0; i < FEWEST_ARROWS + step / 2; ++i)
            for (double side : {-1.0, 1.0}) {
                // Each arrowhead is two strokes that spread downwards from this tip. The fourth
                // tip lies at y 14.3.
                Vec3 tip{17.4, 2.6 + i * 3.9, 2};
                glow(d, tip, tip + Vec3{side * 2.6, 2.2, 0}, 0.7, LAMP, 0.2);
            }
    d.capsule({6.5, 8.5, 0}, {1.6, 13.5, 0}, 1.5, 0.9, {FIRE, 0.05});
    d.capsule({8, 10, 1}, {5.6, 15.6, 1}, 1.6, 1.2, {CLOTH, -0.05});
    d.capsule({8.6, 10.4, 3}, {11.6, 13, 3}, 1.6, 1.2, {CLOTH, 0.05});
    d.capsule({8, 7.5, 2}, {8, 10, 2}, 2.4, 2, {CLOTH, 0});
    d.ball({9, 5, 5}, {4.4, 4.2, 4}, {TRIM, 0.06, 0.3});
    d.ball({10.6, 5.4, 9}, {2.9, 2.1, 1}, {RUBBER, -0.3});
    for (int eye : {10, 12}) d.dot(eye, 5, LAMP, 7);
}

void strength(Drawing& d, int step) {
    // Only the beam changes, with a thickness from 1.35 at step 1 to 3 at step 4.
    glow(d, {11, 1.5, 0}, {11, 10, 0}, 0.8 + step * 0.55, ENERGY, 0.28);
    for (double side : {-1.0, 1.0})
        d.capsule({11 + side * 4, 14, 3}, {11 + side * 5.5, 8.5, 3}, 1.5, 0.8, {STEEL, 0.04, 0.5});
    d.capsule({11, 12.5, 2}, {11, 17, 2}, 3.2, 4, {PLATE, 0, 0.4});
    d.capsule({7.5, 14.5, 5}, {14.5, 14.5, 5}, 1, 1, {TRIM, 0, 0.4});
}

// The step has no name because the picture is the same for all of them, but steps() still passes
// one.
void wheels(Drawing& d, int) {
    d.slab({{7, 5}, {15, 5}, {17, 12}, {5, 12}}, 2, 1.6, {PLATE, 0, 0.4}, {0, -0.3, 1});
    for (double x : {7.0, 15.0}) {
        d.ball({x, 13.5, 4}, {3, 3, 2}, {STEEL, -0.06, 0.5});
        d.ball({x, 13.5, 7}, {1.1, 1.1, 1}, {TRIM, 0.2});
    }
    arrow(d, {1, 8, 3}, {-0.8, 0, 0}, LAMP), arrow(d, {21, 8, 3}, {0.8, 0, 0}, LAMP);
}

// Two overlapping balls form the lobes and a triangle the point. The triangle lies 0.4 of the size
// further forward, close to the front of the balls, so the parts look like one body.
void heart(Drawing& d, Vec3 at, double size) {
    Ink ink{DANGER, -0.1, 0.5};
    for (double side : {-1.0, 1.0})
        d.ball({at.x + side * size * 0.48, at.y - size * 0.3, at.z}, {size * 0.6, size * 0.58, size * 0.5},
               ink);
    d.slab({{at.x - size * 0.98, at.y - size * 0.08},
            {at.x + size * 0.98, at.y - size * 0.08},
            {at.x, at.y + size}},
           at.z + size * 0.4, 1, ink);
}

// Expects filled between 0 and 1, since more would run past the frame. The product is cut to whole
// columns: 0.7 gives 11 and 0.45 gives 7. Give y as a whole number, because the fill drops its
// fraction and the frame does not.
void gauge(Drawing& d, double y, double filled, Material material) {
    d.slab({{2, y}, {20, y}, {20, y + 4}, {2, y + 4}}, 0, 0.6, {PANEL, 0});
    for (int x = 3; x < 3 + int(16 * filled); ++x)
        for (int row = 0; row < 2; ++row) d.dot(x, int(y) + 1 + row, material, 6 - row);
}

// Draws the shield's arc and the dome first and the sign last. The sign is copied into the lambda,
// since the reference may be to a caller's temporary.
void shieldWith(Album& album, const char* name, const Paint& sign) {
    icon(album, name, SMALL, [=](Drawing& d) {
        d.ring({11, 18, 0}, {9, 14}, 1.2, {ENERGY, 0.16, 0, true}, std::numbers::pi, TURN);
        dome(d, 11, 18, 5, DOME);
        sign(d);
    });
}
// Icons of an ability and of its improvements.
void ability(Album& album, const std::string& name, const Paint& sign) {
    shieldWith(album, name.c_str(), sign);
    // The joined string lives only until this call ends, so the pointer must not be kept beyond
    // it.
    shieldWith(album, (name + "2").c_str(), [=](Drawing& d) {
        // The improved icon has a second arc around the first, 1.6 wider and 2.6 higher, and two
        // deeper so that it stays behind.
        d.ring({11, 18, -2}, {10.6, 16.6}, 1, {LAMP, 0.24, 0, true}, std::numbers::pi, TURN);
        sign(d);
    });
}

void layers(Drawing& d, int step) {
    // Each further layer is larger, fainter and one deeper: radii 6.4, 8.4 and 10.4 across, with
    // brightness 0.24, 0.17 and 0.1. The cast to double is needed inside the braces.
    for (int layer = 0; layer < step; ++layer)
        d.ring({11, 18, double(-layer)}, {6.4 + layer * 2, 10.4 + layer * 2.8}, 0.9,
               {ENERGY, 0.24 - layer * 0.07, 0, true}, std::numbers::pi, TURN);
    dome(d, 11, 18, 4.2, DOME);
}

const Recipe RECIPE([](Album& album) {
    // The counts must fit the painters: drill() and load() look up tables of four entries by step.
    steps(album, "drill", 4, drill);
    steps(album, "jetpackspeed", 4, jet);
    steps(album, "jetpackstrength", 4, load);
    steps(album, "tarrow3jump", 4, leap);
    steps(album, "laserstrength", 4, strength);
    steps(album, "lasermove", 3, wheels);
    icon(album, "laserbend", SMALL, [](Drawing& d) {
        // The beam rises from the emitter at (4, 17), passes over the top at (11, 6) and ends near
        // (13.6, 6.8), at the monster's left side.
        d.ring({11, 17, 0}, {7, 11}, 1.5, {ENERGY, 0.22, 0, true}, std::numbers::pi, 1.62 * std::numbers::pi);
        fiend(d, {16, 7.5, 4}, 4.4);
        d.capsule({4, 17, 4}, {4, 20, 4}, 2.4, 3, {PLATE, 0, 0.4});
    });
    icon(album, "laserhitprojectiles", SMALL, [](Drawing& d) {
        glow(d, {11, 12, 0}, {11, 21, 0}, 1.6, ENERGY, 0.24);
        for (int i = 0; i < 7; ++i) {
            double angle = i * TURN / 7 + 0.2;
            d.ball({11 + std::cos(angle) * 7, 8.5 + std::sin(angle) * 6.5, 0}, {1.7, 1.7, 2},
                   {SLIME, 0.1, 0.4});
        }
        d.ball({11, 8.5, 3}, {3.6, 3.6, 1}, {ENERGY, 0.29, 0, true});
    });
    icon(album, "laseraimline", SMALL, [](Drawing& d) {
        // The dashes are 1.6 long with gaps of 2.9 between their ends.
        for (int dash = 0; dash < 3; ++dash)
            glow(d, {11, 3.0 + dash * 4.5, 0}, {11, 4.6 + dash * 4.5, 0}, 0.9, BEACON, 0.2);
        d.ring({11, 4, 0}, {4, 3.4}, 0.8, {BEACON, 0.2, 0, true});
        d.capsule({11, 17, 2}, {11, 19, 2}, 3, 3.6, {PLATE, 0, 0.4});
    });
    icon(album, "kolvhealthmeter", SMALL,
         [](Drawing& d) { heart(d, {11, 7.5, 2}, 6.5), gauge(d, 16, 0.7, DANGER); });
    icon(album, "kolvresourcecounters", SMALL, [](Drawing& d) {
        orePiece(d, Ore::Iron, {5.5, 4.6, 2}, 3.1, 3), orePiece(d, Ore::Water, {5.5, 11, 2}, 2.8, 4),
            orePiece(d, Ore::Sand, {5.5, 17.6, 2}, 3, 5);
        // Beside the three ores stand tallies of four, three and two strokes, 3 apart. Rows are 6
        // apart, to match the ores.
        for (int row = 0; row < 3; ++row)
            for (int i = 0; i < 4 - row; ++i)
                for (int y = 0; y < 4; ++y) d.dot(11 + i * 3, 3 + row * 6 + y, TEXT, y ? 6 : 7);
    });
    icon(album, "kolvwavemeter", SMALL,
         [](Drawing& d) { fiend(d, {11, 8.6, 2}, 6), gauge(d, 17, 0.45, FIRE); });
    icon(album, "kolvwavecount", SMALL, [](Drawing& d) {
        fiend(d, {8, 10, 2}, 5.6);
        d.stamp(15, 10, TEXT, {"7777.", "...77", ".777.", "...77", "...77", "7777."});
    });
    icon(album, "kolvsandrepair", SMALL, [](Drawing& d) {
        d.ball({7, 18, 0}, {5.5, 3.4, 3}, {SAND, 0, 0.3}),
            d.ball({14, 18.4, 1}, {5.5, 3, 3}, {SAND, 0.06, 0.3});
        d.capsule({6, 13, 5}, {14, 6, 5}, 1.6, 1.5, {BARK, 0.1, 0.3});
        // Lies at depth 9, in front of the handle at 5, so it covers the handle's upper end.
        d.slab({{10.5, 3}, {14, 0.8}, {20, 7.6}, {16.8, 10.2}}, 9, 1.4, {STEEL, 0, 0.5}, {-0.3, -0.3, 1});
    });
    shieldWith(album, "shieldovercharge", [](Drawing& d) {
        glow(d, {11, 6, 9}, {11, 12, 9}, 0.8, LAMP, 0.28), glow(d, {8, 9, 9}, {14, 9, 9}, 0.8, LAMP, 0.28);
    });
    // ability() paints a sign on both the plain and the improved shield, so it has to fit between
    // the same arcs.
    ability(album, "shieldbattleelectroblast", [](Drawing& d) {
        bolt(d, {12, 6, 12}, 1.4), bolt(d, {3.4, 1.6, 12}, 0.8), bolt(d, {19.4, 1.6, 12}, 0.8);
    });
    ability(album, "shieldbattlereflect", [](Drawing& d) {
        // Both strokes meet at (7, 7), where the colour changes from the incoming shot to the
        // reflected one. The arrow below continues the second stroke's direction, (6, -5.4) scaled
        // to length 1.
        glow(d, {1, 3, 4}, {7, 7, 4}, 0.7, SLIME, 0.1), glow(d, {7, 7, 4}, {13, 1.6, 4}, 0.7, LAMP, 0.28);
        arrow(d, {13.6, 1.4, 4}, {0.74, -0.67, 0}, LAMP);
    });
    ability(album, "shieldbattleinvulnerable", [](Drawing& d) {
        for (int ray = 0; ray < 5; ++ray) {
            // Subtracting a quarter turn makes the first ray point straight up. The others follow
            // 72 degrees apart.
            double angle = ray * TURN / 5 - TURN / 4;
            d.capsule({11, 11, 14}, {11 + std::cos(angle) * 5.4, 11 + std::sin(angle) * 5.4, 14}, 2, 0.5,
                      {LAMP, 0.2, 0, true});
        }
    });
    shieldWith(album, "shieldbattledepletion", [](Drawing& d) {
        // The triangles start above the arc and narrow to y 5.4, so they break through its top at
        // y 4.
        for (double side : {-1.0, 1.0}) // a crack
            d.slab({{11, 1}, {11 + side * 3.4, 1}, {11 + side * 1.2, 5.4}}, 8, 0.4, {PANEL, -0.2});
        bolt(d, {12, 7, 12}, 1.5);
    });
    shieldWith(album, "shieldbattleprevention", [](Drawing& d) { heart(d, {11, 12, 12}, 5); });
    steps(album, "shieldstrength", 3, layers);
    icon(album, "shieldbattlecharge", SMALL, [](Drawing& d) {
        for (double x : {6.0, 16.0}) {
            d.capsule({x, 7, 0}, {x, 16, 0}, 3.6, 3.6, {STEEL, 0, 0.5});
            glow(d, {x, 8, 6}, {x, 15, 6}, 2.2, ENERGY, 0.24);
            d.capsule({x - 2, 3.4, 4}, {x + 2, 3.4, 4}, 1.4, 1.4, {TRIM, 0.05, 0.4});
        }
        bolt(d, {12, 6.4, 12}, 1.5);
    });

    // Colour 0 keeps the bare name and the others get a suffix, such as "tarrow1_color1". The
    // lambda copies the index, so a picture doesn't depend on the loop variable still existing.
    for (size_t colour = 0; colour < std::size(PLAYER); ++colour)
        icon(album, colour == 0 ? "tarrow1" : "tarrow1_color" + std::to_string(colour), ROOT,
             [=](Drawing& d) {
                 for (double side : {-1.0, 1.0}) {
                     d.capsule({18 + side * 12.4, 20, -2}, {18 + side * 13, 27, -2}, 3.6, 3.2,
                               {STEEL, 0.06, 0.5});
                     d.ball({18 + side * 12.6, 17, 0}, {3.4, 2, 2}, {TRIM, 0.08, 0.4});
                 }
                 d.ball({18, 28, 0}, {9, 6.5, 5}, {PLAYER[colour], -0.1});
                 d.ball({18, 18, 4}, {12, 11.4, 10}, {PLAYER[colour], 0.05, 0.25});
                 // The body reaches depth 14, so the face lies at 15 and the eyes at 20. Anything
                 // new on the face needs a depth above 14 to show.
                 d.ball({18, 20, 15}, {8.4, 5.8, 1}, {RUBBER, -0.3});
                 d.ball({18, 6.4, 8}, {4, 2.4, 2}, {TRIM, 0.05, 0.4});
                 glow(d, {18, 3.8, 12}, {18.1, 3.8, 12}, 2.6, LAMP);
                 for (double eye : {14.6, 21.4}) glow(d, {eye, 18.6, 20}, {eye, 21, 20}, 1.5, LAMP, 0.29);
             });
    // Names follow the same scheme as for "tarrow1". Only the parts painted with PLAYER change
    // between colours.
    for (size_t colour = 0; colour < std::size(PLAYER); ++colour)
        icon(album, colour == 0 ? "tarrow3" : "tarrow3_color" + std::to_string(colour), ROOT,
             [=](Drawing& d) {
                 d.ring({24, 10, -4}, {4.6, 4.6}, 1.6, {STEEL, 0.15, 0.5}, 3, 7.4);
                 d.capsule({12, 27, 2}, {2.5, 31, 0}, 2.6, 1.4, {FIRE, 0.05});
                 d.capsule({18, 27, 0}, {18, 32, 0}, 6.5, 7.5, {RUBBER, 0.16});
                 d.capsule({15, 9, 3}, {8, 4, 2}, 5, 1.2, {PLAYER[colour], 0.02});
                 d.ball({18, 17, 4}, {11, 10.6, 10}, {PLAYER[colour], 0.05, 0.25});
                 d.ball({19, 18.6, 15}, {8, 5.2, 1}, {RUBBER, -0.3});
                 d.capsule({11, 27.4, 8}, {25, 27.4, 8}, 2.8, 2.8, {FIRE, 0.08});
                 // The eyes centre on x 19.3, right of the body's middle at 18, so the head seems
                 // turned.
                 for (double eye : {16.2, 22.4}) glow(d, {eye, 17.4, 20}, {eye, 19.2, 20}, 1.4, LAMP, 0.29);
             });
    kolvIcon(album, "kolv1", [](Drawing& d) {
        dome(d, 18, 29, 14, DOME, 0.02);
        // Both balls are centred on this limit, so frame and pane keep only their upper halves.
        // The pane is 2 smaller each way and lies further forward, which leaves an even rim.
        d.bottom = 28;
        d.ball({18, 28, 14}, {8.4, 11, 1}, {TRIM, 0.02, 0.4}),
            d.ball({18, 28, 17}, {6.4, 9, 1}, {WINDOW, -0.24, 0, true});
        // The legs reach down to y 34, so the limit has to go before they are drawn.
        d.bottom = 1e9;
        d.ball({18, 24, 20}, {2.6, 2.8, 2}, {PLAYER[0], 0, 0.3});
        for (double side : {-1.0, 1.0})
            d.slab({{18 + side * 9, 28}, {18 + side * 15, 28}, {18 + side * 16.5, 34}, {18 + side * 9, 34}},
                   18, 1.5, {STEEL, -0.06, 0.3});
    });
    icon(album, "laser", ROOT, [](Drawing& d) {
        glow(d, {18, 1, 0}, {18, 14, 0}, 2.3, ENERGY, 0.28);
        for (double side : {-1.0, 1.0})
            d.capsule({18 + side * 5.5, 19, 5}, {18 + side * 9, 10, 5}, 2.4, 1.1, {STEEL, 0.04, 0.5});
        d.capsule({18, 16, 2}, {18, 27, 2}, 4.4, 5.4, {PLATE, 0.04, 0.5});
        for (double y : {19.0, 23.5}) d.capsule({12.8, y, 7}, {23.2, y, 7}, 1.4, 1.4, {TRIM, 0, 0.4});
        glow(d, {18, 14.4, 9}, {18.1, 14.4, 9}, 3, ENERGY, 0.1);
        d.ball({18, 29, 5}, {9.5, 5.4, 6}, {STEEL, -0.06, 0.4});
    });
    icon(album, "artillery", ROOT, [](Drawing& d) {
        d.capsule({19, 20, 2}, {27, 7, 2}, 4.4, 5.2, {STEEL, 0, 0.5});
        // The muzzle's bar lies almost at right angles to the barrel, centred on its end at (27,
        // 7). Move the two together.
        d.capsule({22.4, 4.4, 6}, {31, 9.8, 6}, 1.8, 1.8, {TRIM, 0.04, 0.4});
        d.ball({16, 24, 4}, {11, 10, 9}, {PLATE, -0.02, 0.4});
        d.capsule({4, 32, 10}, {28, 32, 10}, 2.4, 2.4, {TRIM, 0, 0.4});
        d.ball({16, 23, 14}, {3.4, 3.4, 1}, {STEEL, -0.1, 0.4});
    });
    icon(album, "shield", ROOT, [](Drawing& d) {
        d.ring({18, 30, 0}, {15.5, 25}, 1.7, {ENERGY, 0.2, 0, true}, std::numbers::pi, TURN);
        // A darker, thinner arc inside the main one and behind it gives the shield depth.
        d.ring({18, 30, -2}, {12.5, 21}, 0.7, {ENERGY, -0.2, 0, true}, std::numbers::pi, TURN);
        dome(d, 18, 30, 9, DOME, 0.02);
        for (double side : {-1.0, 1.0})
            glow(d, {18 + side * 3.4, 25.6, 12}, {18 + side * 3.4, 26.6, 12}, 1.3, WINDOW);
    });
    icon(album, "relichunt", ROOT, [](Drawing& d) {
        for (int ray = 0; ray < 8; ++ray) {
            // The half step keeps the rays off the upright and level axes. The first points 22.5
            // degrees below the right.
            double angle = (ray + 0.5) * TURN / 8;
            glow(d, {18 + std::cos(angle) * 13, 18 + std::sin(angle) * 13, -4},
                 {18 + std::cos(angle) * 16, 18 + std::sin(angle) * 16, -4}, 0.9, LAMP, 0);
        }
        for (int side = 0; side < 3; ++side) { // a stone on its point
            // Three facets, each 6 wide, cover x 9 to 27. Their triangles meet at (18, 4) above
            // and (18, 33) below, and the normals lean left, straight and right, with the upper
            // row brighter.
            double left = 9 + side * 6, right = left + 6, lean = side - 1.0;
            d.slab({{18, 4}, {right, 15}, {left, 15}}, 2, 0, {RELIC, 0.18, 0.5}, {lean, -0.5, 0.8});
            d.slab({{18, 33}, {right, 15}, {left, 15}}, 2, 0, {RELIC, 0.02, 0.3}, {lean, 0.4, 0.8});
        }
    });
});
} // namespace
