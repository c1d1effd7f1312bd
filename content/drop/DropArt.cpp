// The pictures of drops. Each has two outlines, for "can be taken" and "is carried".
#include "content/drop/Outline.h"
#include "content/map/tile/OreArt.h"
#include <cmath>
#include <numbers>

namespace {
using Paint = Sheet::Paint;

// A drop with several shapes has outlines for each. An animated drop has only those of its first frame.
Sheet& drop(Album& album, const std::string& name, int size, int frames, int shapes, const Paint& paint) {
    // The returned sheet is that of the drop itself, so a caller can chain more animations to it,
    // as the recipe does for the egg. The two outline sheets made below get no such additions.
    Sheet& sheet = album.sheet(name, size, size).animation("default", frames, 8).draw(paint);
    auto line = [&](const char* kind, Pixel colour) {
        // Captures by value, so that each outline painter holds its own copy of `paint` and
        // `colour` and doesn't depend on the arguments of this call.
        album.sheet(name + kind, size, size).animation("default", shapes).draw([=](Drawing& d, double t) {
            // Calls `paint` with the same `t`, so a frame's outline fits the shape that is drawn
            // for that `t`.
            outline(d, paint, t, colour);
        });
    };
    line("_focus", TAKE_IT);
    line("_carried", TAKEN);
    return sheet;
}

void ore(Drawing& d, Ore ore, double t) {
    // Adding 0.5 rounds to the nearest shape, so a `t` slightly below a quarter still counts: 0.25
    // gives int(1.5) = 1, and 0.75 gives int(3.5) = 3.
    int shape = int(t * 4 + 0.5); // the game picks one of four shapes for each lump
    // The last arguments start at 3, 20 and 30, so the pieces of a lump never share a number:
    // shapes 0 to 3 use 3 to 6, 20 to 23 and 30 to 33.
    orePiece(d, ore, {7.4, 7.4, 2}, ore == Ore::Water ? 3.3 : 4, shape + 3);
    // The small piece lies left for even shapes and right for odd ones. The third piece of sand
    // takes the other side.
    orePiece(d, ore, {shape % 2 ? 10.6 : 4.6, 10.6, 1}, 2.1, shape + 20);
    if (ore == Ore::Sand) orePiece(d, ore, {shape % 2 ? 5.0 : 11.0, 10.2, 1}, 2.6, shape + 30);
}

// A power core: a small sun in a cage of turning bars.
void powercore(Drawing& d, double t) {
    // Runs from 0 to 1 and returns to its start after a whole loop: 0.5 at t = 0, 1 at 0.25, 0 at
    // 0.75. The radius of the ball follows it from 4.6 to 5.2.
    double pulse = 0.5 + 0.5 * std::sin(t * 2 * std::numbers::pi);
    d.ball({12, 12, 0}, {4.6 + pulse * 0.6, 4.6 + pulse * 0.6, 3}, {CORE, pulse * 0.25 - 0.05, 0, true});
    for (int bar = 0; bar < 4; ++bar) {
        // In one loop the cage makes only a quarter turn. Each of the four bars then stands where
        // the next one began, so the loop closes without a jump.
        double angle = (t / 4 + bar / 4.0) * 2 * std::numbers::pi, across = std::sin(angle) * 7;
        double depth = std::cos(angle) * 8;
        // The ends keep 45 percent of the sideways distance, so the cage narrows towards its caps.
        // At the widest, `across` is 7 and the ends are 3.15 from the middle, within the 3.4 that
        // the caps reach.
        std::vector<Vec3> bend{{12 + across * 0.45, 5, depth},
                               {12 + across, 9, depth},
                               {12 + across, 15, depth},
                               {12 + across * 0.45, 19, depth}};
        // Four points make three pieces, hence the limit of 3 with `i + 1` as the far end.
        for (int i = 0; i < 3; ++i)
            d.capsule(bend[size_t(i)], bend[size_t(i + 1)], 0.8, 0.8, {STEEL, depth > 0 ? 0.1 : -0.2, 0.5});
    }
    // The caps have depth 9, just beyond the 8 that a bar can reach.
    for (double y : {4.0, 20.0}) d.capsule({8.6, y, 9}, {15.4, y, 9}, 1.9, 1.9, {BRASS, 0.08, 0.5});
}

// A speckled egg, with as much straw below it as `straw` says, from 0 to 1. The broken one is two halves.
void egg(Drawing& d, double t, double straw, bool isBroken) {
    // A `straw` of 0 draws none, 0.5 draws 6 and 1 draws all 12. A stem's place depends on its
    // index alone, so growing straw adds stems without moving those already there.
    for (int i = 0; i < int(12 * straw); ++i) {
        // 0.5236 is 30 degrees, so twelve stems go once round the flat ring.
        double angle = i * 0.5236 + 0.3, x = 12 + std::cos(angle) * 8, y = 19 + std::sin(angle) * 1.8;
        double lean = grain(i, 1, 5) - 0.5;
        d.capsule({x - 2.4, y + lean * 2, std::sin(angle) * 8}, {x + 2.4, y - lean * 2, std::sin(angle) * 8},
                  0.9, 0.7, {i % 3 ? ROPE : BARK, 0.05 + 0.15 * grain(i, 2, 5)});
    }
    Ink shell{BONE, 0.06, 0.5};
    // The straw is already drawn at this point, so the broken egg still lies on it.
    if (isBroken) {
        d.slab({{5.5, 15}, {7.5, 13}, {9, 15}, {11, 12.6}, {12.5, 15.4}, {11.6, 19}, {7.6, 19.4}}, 4, 2,
               shell, {-0.3, -0.3, 1});
        d.slab({{14, 16.4}, {15.6, 14.6}, {17.4, 16.6}, {18.8, 15}, {18.4, 19}, {15, 19.4}}, 4, 2, shell,
               {0.3, -0.3, 1});
        return;
    }
    // This is 0 at t = 0. Animations that pass 0 for `t` therefore show the egg at rest, as does
    // the first frame, from which the outlines are made.
    double breath = 0.25 * std::sin(t * 2 * std::numbers::pi);
    d.ball({12, 12.6, 0}, {5.4, 7 + breath, 5}, shell);
    for (auto [x, y] : {std::pair{10, 9}, {14, 11}, {11, 15}, {14, 17}, {8, 13}})
        d.ball({double(x), double(y), 6}, {1, 1, 1}, {BEACON, 0.05});
}

// An acorn of stone. The tip of its root is already out.
void seed(Drawing& d, double t) {
    d.capsule({12, 12.5, 0}, {12, 15.2, 0}, 3.8, 2.2, {ROCK, 0.16, 0.6});
    d.capsule({12, 17, 1}, {12.8, 19.4, 1}, 0.9, 0.5, {LEAF, 0.2});
    d.capsule({8.9, 10, 3}, {15.1, 10, 3}, 2.2, 2.2, {BARK, 0.06, 0.3});
    d.capsule({12, 8.4, 2}, {13, 5.8, 2}, 0.9, 0.6, {BARK, 0.12});
    // Only the ink of the crystal changes with `t`. The seed keeps its shape, so one outline fits
    // all its frames.
    d.ball({13, 13.5, 5}, {0.9, 1.6, 1}, {CRYSTAL, 0.2 + 0.2 * std::sin(t * 2 * std::numbers::pi), 0, true});
}
void roots(Drawing& d, double t) {
    for (int i = 0; i < 5; ++i) {
        // `side` runs from -2 to 2. At t = 0 the roots are short stumps 1.2 apart; at t = 1 their
        // tips are 3 apart, each at its own depth.
        double side = i - 2.0, far = t * (5 + 3 * grain(i, 1, 9));
        d.capsule({16 + side * 1.2, 17, -i * 0.3}, {16 + side * (1.4 + 1.6 * t), 17 + far, -i * 0.3}, 1.2,
                  0.5, {i % 2 ? BARK : LEAF, 0.08});
    }
}

// A fruit full of oil, for drillbots.
void treat(Drawing& d, double t) {
    d.ball({12, 12.6, 0}, {4.8, 4.8, 4}, {FRUIT, 0.12, 0.9});
    d.capsule({12, 8.4, 2}, {12.8, 6, 2}, 0.7, 0.6, {BARK, 0.1, 0.2});
    d.capsule({13, 7, 3}, {16.6, 5.4, 3}, 1.5, 0.6, {LEAF, 0.16, 0.3});
    // Falls 4 pixels while its upright radius shrinks from 1.6 towards 0.6, so little of it is
    // left when the loop starts again.
    d.ball({15.6, 15.6 + t * 4, 2}, {1.3, 1.6 - t, 1}, {SAND, 0.24, 0, true}); // a drop of oil
}

void spore(Drawing& d, double t) {
    double breath = std::sin(t * 2 * std::numbers::pi);
    d.ball({12, 12, 0}, {4.4 + breath * 0.4, 4.4 + breath * 0.4, 3}, {MUSHROOM, 0.12, 0, true});
    for (int i = 0; i < 9; ++i) {
        // 0.698 is 40 degrees, so nine grains fill the circle. Those with an odd index float 1.2
        // farther out.
        double angle = i * 0.698 + t * 0.698, far = 5.8 + breath * 0.8 + (i % 2) * 1.2;
        d.ball({12 + std::cos(angle) * far, 12 + std::sin(angle) * far, 2}, {0.9, 0.9, 1},
               {MUSHROOM, 0.3, 0, true});
    }
}

// A glint that runs across gadgets and other finds.
void glint(Drawing& d, double t) {
    d.fill([=](int x, int y) {
        // In a picture of 24 by 24, `along` goes from 0 in the top left corner to 46 / 46 = 1 in
        // the bottom right one.
        double along = (x + y) / 46.0, far = std::hypot(x - 11.5, y - 11.5);
        double near = std::abs(along - t) * 12;
        // Draws a band of half width 1/12, only within 9 pixels of the middle and only on every
        // second pixel, like a chessboard. It fades from alpha 200 in its middle to 0 at its
        // edges.
        return far < 9 && near < 1 && (x + y) % 2 == 0 ? pixel(TEXT, 7, int(200 * (1 - near))) : Pixel{};
    });
}

const Recipe RECIPE([](Album& album) {
    drop(album, "iron/iron", 16, 4, 4, [](Drawing& d, double t) { ore(d, Ore::Iron, t); });
    drop(album, "water/water", 16, 4, 4, [](Drawing& d, double t) { ore(d, Ore::Water, t); });
    drop(album, "sand/sand", 16, 4, 4, [](Drawing& d, double t) { ore(d, Ore::Sand, t); });
    // Gadgets and relics shine, and their light pulses.
    auto glow = [](double t) { return 0.5 - 0.5 * std::cos(t * 2 * std::numbers::pi); };
    // `glow` is 0 at t = 0 and 1 at t = 0.5, so the single outline is made from the unlit picture.
    drop(album, "gadget/gadget", 24, 8, 1, [=](Drawing& d, double t) { gadgetFind(d, glow(t)); });
    drop(album, "relic/relic", 24, 8, 1, [=](Drawing& d, double t) { relicFind(d, glow(t)); });
    drop(album, "powercore/powercore", 24, 8, 1, powercore);
    drop(album, "egg/egg", 24, 6, 1, [](Drawing& d, double t) { egg(d, t, 0, false); })
        .animation("rooting", 6, 12, Once)
        .draw([](Drawing& d, double t) { egg(d, 0, t, false); })
        .animation("broken", 1)
        .draw([](Drawing& d, double) { egg(d, 0, 1, true); });
    drop(album, "seed/seed", 24, 8, 1, seed);
    album.sheet("seed/roots", 32, 32).animation("rooting", 8, 10, Once).draw(roots);
    drop(album, "treat/treat", 24, 8, 1, treat);
    drop(album, "mushroomfarm/spore", 24, 8, 1, spore);
    album.sheet("flash", 24, 24).animation("flash", 10, 20, Once).draw([](Drawing& d, double t) {
        // Stretches `t` to run from -0.1 to 1.1. At -0.1 even the nearest corner is 1.2 band
        // halves away, so the flash starts with an empty picture.
        glint(d, t * 1.2 - 0.1);
    });
});
} // namespace
