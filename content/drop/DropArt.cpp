// What falls out of the rock and is carried home: one piece each, round enough to roll, lit enough to be
// found. Every picture comes with the two outlines that say "take it" and "it is taken".
#include "art/Album.h"
#include "content/map/tile/OreArt.h"
#include <cmath>
#include <numbers>

namespace {
using Paint = std::function<void(Drawing& d, double t)>;

// The line around whatever a picture covers, outside its own outline.
void outline(Drawing& d, const Paint& paint, double t, Pixel colour) {
    Drawing inner(d.width, d.height);
    paint(inner, t);
    auto pixels = inner.develop();
    auto covers = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < d.width && y < d.height && pixels[size_t(y * d.width + x)].alpha > 0;
    };
    d.fill([&](int x, int y) {
        bool touches = covers(x - 1, y) || covers(x + 1, y) || covers(x, y - 1) || covers(x, y + 1);
        return touches && !covers(x, y) ? colour : Pixel{};
    });
}

// With several shapes each has its outlines; what moves keeps those of its first frame.
void drop(Album& album, const std::string& name, int size, int frames, int shapes, const Paint& paint) {
    album.sheet(name, size, size).animation("default", frames, 8).draw(paint);
    auto line = [&](const char* kind, Pixel colour) {
        album.sheet(name + kind, size, size).animation("default", shapes).draw([=](Drawing& d, double t) {
            outline(d, paint, t, colour);
        });
    };
    line("_focus", pixel(TEXT, 7));
    line("_carried", pixel(ROPE, 5));
}

void ore(Drawing& d, Ore ore, double t) {
    int shape = int(t * 4 + 0.5); // code picks one, so that a heap is not made of copies
    orePiece(d, ore, {7.4, 7.4, 2}, ore == Ore::Water ? 3.3 : 4, shape + 3);
    orePiece(d, ore, {shape % 2 ? 10.6 : 4.6, 10.6, 1}, 2.1, shape + 20);
    if (ore == Ore::Sand) orePiece(d, ore, {shape % 2 ? 5.0 : 11.0, 10.2, 1}, 2.6, shape + 30);
}

// A sun in a cage: it turns, and the bars before it cross its light.
void powercore(Drawing& d, double t) {
    double pulse = 0.5 + 0.5 * std::sin(t * 2 * std::numbers::pi);
    d.ball({12, 12, 0}, {5.2 + pulse * 0.5, 5.2 + pulse * 0.5, 5}, {CORE, 0.05 + pulse * 0.2, 0, true});
    d.ball({10.8, 10.6, 5}, {2, 2, 1}, {CORE, 0.3, 0, true});
    for (int bar = 0; bar < 3; ++bar) {
        double across = std::cos((t / 3 + bar / 3.0) * std::numbers::pi) * 7.4;
        d.ring({12, 12, 3}, {std::max(std::fabs(across), 0.6), 8}, 0.8, {STEEL, 0.05, 0.5},
               across > 0 ? -1.4 : 1.7, across > 0 ? 1.4 : 4.6);
    }
    for (double y : {3.6, 20.4}) d.capsule({9.4, y, 6}, {14.6, y, 6}, 1.8, 1.8, {BRASS, 0.08, 0.5});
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
