// What falls out of the rock and is carried home: one piece each, round enough to roll, lit enough to be
// found. Every picture comes with the two outlines that say "take it" and "it is taken".
#include "content/drop/Outline.h"
#include "content/map/tile/OreArt.h"
#include <cmath>
#include <numbers>

namespace {
using Paint = Sheet::Paint;

// With several shapes each has its outlines; what moves keeps those of its first frame.
void drop(Album& album, const std::string& name, int size, int frames, int shapes, const Paint& paint) {
    album.sheet(name, size, size).animation("default", frames, 8).draw(paint);
    auto line = [&](const char* kind, Pixel colour) {
        album.sheet(name + kind, size, size).animation("default", shapes).draw([=](Drawing& d, double t) {
            outline(d, paint, t, colour);
        });
    };
    line("_focus", TAKE_IT);
    line("_carried", TAKEN);
}

void ore(Drawing& d, Ore ore, double t) {
    int shape = int(t * 4 + 0.5); // code picks one, so that a heap is not made of copies
    orePiece(d, ore, {7.4, 7.4, 2}, ore == Ore::Water ? 3.3 : 4, shape + 3);
    orePiece(d, ore, {shape % 2 ? 10.6 : 4.6, 10.6, 1}, 2.1, shape + 20);
    if (ore == Ore::Sand) orePiece(d, ore, {shape % 2 ? 5.0 : 11.0, 10.2, 1}, 2.6, shape + 30);
}

// A sun in a cage: the bars turn, and cross its light.
void powercore(Drawing& d, double t) {
    double pulse = 0.5 + 0.5 * std::sin(t * 2 * std::numbers::pi);
    d.ball({12, 12, 0}, {4.6 + pulse * 0.6, 4.6 + pulse * 0.6, 3}, {CORE, pulse * 0.25 - 0.05, 0, true});
    for (int bar = 0; bar < 4; ++bar) {
        double angle = (t / 4 + bar / 4.0) * 2 * std::numbers::pi, across = std::sin(angle) * 7;
        double depth = std::cos(angle) * 8;
        std::vector<Vec3> bend{{12 + across * 0.45, 5, depth},
                               {12 + across, 9, depth},
                               {12 + across, 15, depth},
                               {12 + across * 0.45, 19, depth}};
        for (int i = 0; i < 3; ++i)
            d.capsule(bend[size_t(i)], bend[size_t(i + 1)], 0.8, 0.8, {STEEL, depth > 0 ? 0.1 : -0.2, 0.5});
    }
    for (double y : {4.0, 20.0}) d.capsule({8.6, y, 9}, {15.4, y, 9}, 1.9, 1.9, {BRASS, 0.08, 0.5});
}

const Recipe RECIPE([](Album& album) {
    drop(album, "iron/iron", 16, 4, 4, [](Drawing& d, double t) { ore(d, Ore::Iron, t); });
    drop(album, "water/water", 16, 4, 4, [](Drawing& d, double t) { ore(d, Ore::Water, t); });
    drop(album, "sand/sand", 16, 4, 4, [](Drawing& d, double t) { ore(d, Ore::Sand, t); });
    // Found things are alive: their lights go on and off.
    auto glow = [](double t) { return 0.5 - 0.5 * std::cos(t * 2 * std::numbers::pi); };
    drop(album, "gadget/gadget", 24, 8, 1, [=](Drawing& d, double t) { gadgetFind(d, glow(t)); });
    drop(album, "relic/relic", 24, 8, 1, [=](Drawing& d, double t) { relicFind(d, glow(t)); });
    drop(album, "powercore/powercore", 24, 8, 1, powercore);
});
} // namespace
