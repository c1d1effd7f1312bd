// Icons of gadgets that transport or process ore.
#include "content/icons/Icons.h"
#include "content/map/tile/OreArt.h"
#include <cmath>
#include <tuple>

namespace {
// The two rails of the lift.
void rails(Drawing& d, double middle, double apart, double high) {
    for (double side : {-1.0, 1.0})
        d.capsule({middle + side * apart, 1, 0}, {middle + side * apart, high, 0}, apart * 0.16, apart * 0.16,
                  {STEEL, 0.04, 0.5});
}
// The bright core sits a whole size in front of the centre, while the glass reaches only 0.7 of
// it, so the core is not buried in the glass.
void bulb(Drawing& d, Vec3 at, double size) {
    d.ball(at, {size, size, size * 0.7}, {GLASS, 0.04, 0.9});
    d.ball(at + Vec3{0, 0, size}, {size * 0.5, size * 0.5, 1}, {LAMP, 0.2, 0, true});
}

// Two tapering strokes start at the same foot. The inner one is half as high and lies 3 further
// forward, so the outer one shows as a rim around it.
void flame(Drawing& d, Vec3 foot, double high, Material fire) {
    d.capsule(foot, foot + Vec3{high * 0.1, -high, 0}, high * 0.28, 0.5, {fire, 0.06, 0, true});
    d.capsule(foot + Vec3{0, 0, 3}, foot + Vec3{0, -high * 0.5, 3}, high * 0.14, 0.4, {fire, 0.36, 0, true});
}
// The stem must be drawn before the lower limit is set, because it reaches down to the foot, below
// that limit.
void toadstool(Drawing& d, Vec3 foot, double high) {
    d.capsule(foot, foot + Vec3{0, -high * 0.7, 0}, high * 0.17, high * 0.14, {BONE, 0.06, 0.3});
    // Cuts the round cap just under its middle to give it a flat underside. With foot.y 20 and
    // high 10 the cap has its centre at 14.5 and would reach 19.1, but ends at 15.
    d.bottom = foot.y - high * 0.5;
    d.ball(foot + Vec3{0, -high * 0.55, 2}, {high * 0.52, high * 0.46, 4}, {MUSHROOM, 0.04, 0.5});
    // Lifts the limit again. It belongs to the Drawing, so otherwise it would also cut what is
    // drawn next, such as the next toadstool.
    d.bottom = 1e9;
}
// The rounded ends add their radius to the length, so the hull spans 15 * size above and below the
// middle: from y 3 to 33 for the large icon. Positions and radii scale with size, but the depths 8
// and 6 do not.
void cabin(Drawing& d, Vec3 at, double size) {
    d.capsule(at + Vec3{0, -5 * size, 0}, at + Vec3{0, 5 * size, 0}, 10 * size, 10 * size,
              {BRASS, 0.04, 0.6});
    d.capsule(at + Vec3{0, -2 * size, 8}, at + Vec3{0, 4 * size, 8}, 6.6 * size, 6.6 * size,
              {WINDOW, 0.06, 0.5});
    glow(d, at + Vec3{0, -14.5 * size, 6}, at + Vec3{0, -14 * size, 6}, 2.2 * size, LAMP, 0.3);
}
// Places three pieces by fractions of size, so the load keeps its arrangement at any scale. The
// last argument is cut to a whole number: 16, 24 and 20 for the three. Adding 20 keeps it positive
// for the piece on the left.
void netted(Drawing& d, Vec3 at, double size) {
    for (auto [x, y, ore] :
         {std::tuple{-0.4, -0.3, Ore::Iron}, {0.45, -0.2, Ore::Water}, {0.0, 0.5, Ore::Iron}})
        orePiece(d, ore, at + Vec3{x * size, y * size, 0}, size * 0.52, int(x * 9 + 20));
    for (double side : {-0.5, 0.5}) {
        d.ring(at + Vec3{0, 0, size}, {size * std::abs(side), size}, 0.6, {ROPE, 0.16});
        d.ring(at + Vec3{0, 0, size}, {size, size * std::abs(side)}, 0.6, {ROPE, 0.16});
    }
}

// Shapes are laid out around (18, 18) in the ROOT pictures and around (11, 11) in the SMALL ones.
// A shape taken from one kind to the other therefore needs new coordinates as well as a new size.
const Recipe RECIPE([](Album& album) {
    icon(album, "lift", ROOT, [](Drawing& d) {
        rails(d, 18, 11, 35);
        for (double y : {10.0, 24.0}) orePiece(d, Ore::Iron, {18, y, 3}, 5, int(y));
        arrow(d, {18, 1, 8}, {0, -1, 0}, LAMP);
    });
    icon(album, "liftorbs", SMALL, [](Drawing& d) {
        rails(d, 11, 8, 21);
        bulb(d, {11, 8, 2}, 4.6);
        // The cord begins inside the bulb, whose lower edge is at 12.6, and ends within the ore,
        // so no gap shows at either end.
        d.capsule({11, 12, 2}, {11, 17, 2}, 0.6, 0.6, {ROPE, 0.1});
        orePiece(d, Ore::Iron, {11, 17.5, 3}, 3, 4);
    });
    steps(album, "liftspeed", 2, [](Drawing& d, int step) {
        rails(d, 11, 8, 18);
        bulb(d, {11, 12, 2}, 3.6);
        // The loop includes step itself: step 1 gives two arrows, at y 1 and 4, and step 2 adds a
        // third at 7.
        for (int i = 0; i <= step; ++i) arrow(d, {11, 1.0 + i * 3, 8}, {0, -1, 0}, LAMP);
    });
    icon(album, "liftload", SMALL, [](Drawing& d) {
        bulb(d, {11, 5, 2}, 4);
        for (auto [x, y] : {std::pair{4.0, 16.0}, {11.0, 18.0}, {18.0, 16.0}}) {
            // The three cords start from one point inside the bulb and end at the middle of their
            // piece, which lies 3 further forward and covers the end.
            d.capsule({11, 8, 0}, {x, y, 0}, 0.6, 0.6, {ROPE, 0.1});
            orePiece(d, Ore::Iron, {x, y, 3}, 3, int(x));
        }
    });
    icon(album, "liftmoreorbs", SMALL,
         [](Drawing& d) { bulb(d, {6, 6, 0}, 4), bulb(d, {16, 10, 2}, 4), bulb(d, {7, 17, 4}, 4); });

    icon(album, "resourcepacker", ROOT, [](Drawing& d) {
        d.ring({18, 18, 0}, {14, 14}, 2, {ROPE, 0.08, 0.3});
        netted(d, {18, 18, 3}, 9);
    });
    steps(album, "resourcepackercharges", 3, [](Drawing& d, int step) { // one more turn for each pack
        // Step 1 draws three turns, at y 16, 13 and 10. Each turn also lies 2 further forward than
        // the one below it, which keeps their order clear where they overlap.
        for (int turn = 0; turn < step + 2; ++turn)
            d.ring({11, 16.0 - turn * 3, turn * 2.0}, {7.5, 2.4}, 1.2, {ROPE, 0.04 + 0.04 * turn, 0.3});
    });
    icon(album, "resourcepackercount", SMALL, [](Drawing& d) { netted(d, {11, 11, 3}, 8.5); });
    icon(album, "resourcepackerquick", SMALL, [](Drawing& d) {
        // The last two numbers are the start and end angle in radians. The arc stays open on the
        // right, and the arrow stands near its upper end.
        d.ring({11, 11, 0}, {7.5, 7.5}, 1.4, {ROPE, 0.08, 0.3}, 0.6, 5.4);
        arrow(d, {18, 6, 5}, {0.6, -0.8, 0}, LAMP);
        orePiece(d, Ore::Iron, {11, 11, 3}, 3.4, 2);
    });

    icon(album, "prospectionmeter", ROOT, [](Drawing& d) {
        for (auto [y, wide, ore] :
             {std::tuple{6.0, 28.0, IRON}, {14.0, 20.0, WATER}, {22.0, 12.0, SAND}, {30.0, 24.0, BEACON}}) {
            d.capsule({5, y, 0}, {31, y, 0}, 2.6, 2.6, {RUBBER, 0, 0.3});
            // Takes 3 off wide to leave room for the round end of the bar. The widest, 28, runs
            // from x 5 to 30 and so stays within the tube, which goes on to 31.
            glow(d, {5, y, 4}, {5 + wide - 3, y, 4}, 1.5, ore, 0.12);
        }
    });
    steps(album, "prospectionmeterrange", 2, [](Drawing& d, int step) {
        orePiece(d, Ore::Iron, {11, 10, 3}, 3, 4);
        // The arcs run from 3.5 to 5.9 radians, which is above the ore because y grows downwards.
        // Their radii are 5, 7.2 and 9.4, the last for step 2 only.
        for (int i = 0; i <= step; ++i)
            d.ring({11, 10, 0}, {5.0 + i * 2.2, 5.0 + i * 2.2}, 0.8, {LAMP, 0.1, 0, true}, 3.5, 5.9);
    });
    // The pair holds the name as a plain character pointer, so the prefix has to become a
    // std::string before the two can be joined. The painter captures ore by value and does not
    // depend on the loop variable.
    for (auto [name, ore] : {std::pair{"water", Ore::Water}, {"sand", Ore::Sand}})
        icon(album, std::string("prospectionmeter") + name, SMALL, [ore](Drawing& d) {
            orePiece(d, ore, {11, 8, 3}, 5, 4);
            d.capsule({4, 18, 0}, {18, 18, 0}, 2, 2, {RUBBER, 0, 0.3});
            glow(d, {4, 18, 4}, {13, 18, 4}, 1.1, oreMaterial(ore), 0.12);
        });
    icon(album, "prospectionmetergadget", SMALL, [](Drawing& d) {
        d.ball({11, 8, 0}, {6, 5.4, 4}, {STEEL, 0.04, 0.6});
        d.ball({11, 8, 6}, {2.4, 2.4, 2}, {BEACON, 0.3, 0, true});
        d.capsule({4, 18, 0}, {18, 18, 0}, 2, 2, {RUBBER, 0, 0.3});
        glow(d, {4, 18, 4}, {13, 18, 4}, 1.1, BEACON, 0.12);
    });

    icon(album, "furnace", ROOT, [](Drawing& d) {
        d.capsule({18, 1, -2}, {18, 10, -2}, 3.6, 3.6, {STEEL, 0, 0.5});
        d.ball({18, 22, 0}, {13, 12, 8}, {RUBBER, 0.1, 0.6});
        d.ball({18, 23, 8}, {8, 6.5, 2}, {EARTH, -0.5});
        // The feet at y 28 and the middle height of 10 keep the flames inside the opening, which
        // spans y 16.5 to 29.5. Comparing x with 18 is exact, since the list holds that very
        // value.
        for (double x : {14.0, 18.0, 22.0}) flame(d, {x, 28, 10}, x == 18 ? 10 : 7, FIRE);
    });
    icon(album, "furnacestack", SMALL, [](Drawing& d) {
        // Only the first pair names its type and the others adopt it, so it is written with
        // decimals to let values such as 10.5 fit. Depth is 20 - y: the lowest pieces lie at 3 and
        // the top one at 16, in front.
        for (auto [x, y] : {std::pair{6.0, 17.0}, {15.0, 17.0}, {10.5, 10.0}, {12.0, 4.0}})
            orePiece(d, Ore::Iron, {x, y, 20 - y}, 3.6, int(x * 3));
    });
    icon(album, "furnaceslow", SMALL, [](Drawing& d) {
        flame(d, {8, 19, 0}, 12, FIRE);
        d.ring({15, 12, 4}, {4.6, 4.6}, 1, {STEEL, 0.1, 0.5});
        // Both hands start at the middle of the ring, and at lengths of 2.6 and 2 they end inside
        // its radius of 4.6.
        glow(d, {15, 12, 6}, {15, 9.4, 6}, 0.7, LAMP), glow(d, {15, 12, 6}, {17, 12, 6}, 0.7, LAMP);
    });
    icon(album, "furnacewater", SMALL, [](Drawing& d) {
        flame(d, {7, 18, 0}, 11, WATER), flame(d, {15, 18, 0}, 11, WATER);
        orePiece(d, Ore::Water, {11, 17, 4}, 3.4, 4);
    });
    icon(album, "furnacewavedelay", SMALL + 1, [](Drawing& d) {
        d.ball({11.5, 19, 0}, {9, 4, 4}, {EARTH, -0.2});
        for (auto [x, y] : {std::pair{6.0, 17.0}, {11.0, 16.0}, {16.0, 17.5}})
            glow(d, {x, y, 6}, {x + 1, y, 6}, 1.8, FIRE, 0.2);
        for (double x : {7.0, 12.0, 17.0})
            d.capsule({x, 11, 0}, {x + 1.6, 3, 0}, 1.2, 0.6, {SMOKE, 0.1, 0, true});
    });

    icon(album, "mushroomfarm", ROOT, [](Drawing& d) {
        d.ball({18, 31, 0}, {14, 4, 4}, {EARTH, -0.06});
        // Three calls on one Drawing work only because toadstool resets the lower limit before it
        // returns.
        toadstool(d, {18, 30, 3}, 16), toadstool(d, {7, 31, 4}, 7), toadstool(d, {29, 31, 4}, 8);
    });
    icon(album, "mushroomfarmgrowth", SMALL, [](Drawing& d) {
        toadstool(d, {8, 20, 3}, 10);
        arrow(d, {17, 6, 5}, {0, -1, 0}, LEAF), arrow(d, {17, 11, 5}, {0, -1, 0}, LEAF);
    });
    icon(album, "mushroomfarmstrong", SMALL, [](Drawing& d) {
        toadstool(d, {11, 20, 3}, 12);
        for (double side : {-1.0, 1.0})
            glow(d, {11 + side * 8, 6, 6}, {11 + side * 10, 4, 6}, 0.8, LAMP, 0.2);
    });
    icon(album, "mushroomfarmautopickup", SMALL + 1, [](Drawing& d) {
        toadstool(d, {7, 20, 3}, 9);
        d.ball({16, 9, 2}, {5.4, 5.4, 4}, {PLAYER[0], 0.1, 0.5});
        // Depth 8 puts the visor in front of the helmet, which reaches 2 + 4 = 6.
        d.ball({14, 11, 8}, {2.4, 1.6, 1}, {EARTH, -0.5});
    });
    icon(album, "mushroomfarmstack", SMALL + 1,
         [](Drawing& d) { toadstool(d, {7, 20, 3}, 10), toadstool(d, {16, 20, 6}, 13); });

    icon(album, "stationextension", ROOT, [](Drawing& d) {
        d.capsule({18, 1, -4}, {18, 35, -4}, 1.6, 1.6, {STEEL, 0, 0.5});
        cabin(d, {18, 18, 0}, 1);
    });
    steps(album, "stationextensionreveal", 2, [](Drawing& d, int step) {
        cabin(d, {6, 10, 0}, 0.45);
        // Counts from -step to step, so there are 2 * step + 1 rays: three for step 1, five for
        // step 2. They start 1 apart and end 3.4 apart, which makes the fan.
        for (int i = -step; i <= step; ++i)
            glow(d, {12, 10.0 + i, 0}, {19, 10.0 + i * 3.4, 0}, 0.8, LAMP, 0.1);
    });
    icon(album, "stationextensiontree", SMALL, [](Drawing& d) {
        d.slab({{4, 2}, {18, 2}, {18, 20}, {4, 20}}, 0, 1, {BONE, 0.06, 0.2});
        for (double y : {6.0, 10.0, 14.0}) d.capsule({7, y, 3}, {15, y, 3}, 0.7, 0.7, {PANEL, 0.1});
        d.ball({14.6, 17, 4}, {1.8, 1.8, 1}, {WARNING, 0.1});
    });
    icon(album, "stationextensionmap", SMALL, [](Drawing& d) {
        // The corners go once round the outline, along the top to the right and back along the
        // bottom. Both edges rise and fall by 2 together, so the sheet stays 16 high at each fold.
        d.slab({{2, 4}, {8, 2}, {14, 4}, {20, 2}, {20, 18}, {14, 20}, {8, 18}, {2, 20}}, 0, 1,
               {BONE, 0.02, 0.2});
        for (auto [x, y] : {std::pair{6.0, 8.0}, {9.0, 12.0}, {13.0, 10.0}})
            d.ball({x, y, 3}, {1.1, 1.1, 1}, {IRON, 0.05});
        glow(d, {15, 15, 4}, {16, 16, 4}, 1.2, WARNING, 0.1);
    });
    icon(album, "stationextensionascent", SMALL, [](Drawing& d) {
        cabin(d, {11, 13, 0}, 0.5);
        arrow(d, {5, 3, 5}, {0, -1, 0}, LAMP), arrow(d, {17, 3, 5}, {0, -1, 0}, LAMP);
    });
});
} // namespace
