// A glass bell over a bed of earth, and what grows in it.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
void mushroom(Drawing& d, Vec3 foot, double grown, double breath) {
    // breath widens the cap and leaves the stem alone: at full size, a breath of 2 makes the cap
    // 8.6 instead of 7.6.
    double high = 12 * grown, cap = 7.6 * grown + breath * 0.5;
    d.capsule(foot, foot + Vec3{0, -high, 0}, 2.4 * grown + 0.4, 2 * grown + 0.4, {BONE, 0.06, 0.3});
    // Cuts the cap off one pixel below its middle, so that it is flat underneath. The limit must
    // be lifted again afterwards, or it would also cut what is drawn next.
    d.bottom = foot.y - high + 2;
    d.ball(foot + Vec3{0, -high + 1, 2}, {cap, cap * 0.75, 4}, {MUSHROOM, 0.04, 0.5});
    d.bottom = 1e9;
    // Small mushrooms have no glowing spots. This also holds for the two that stay at 0.28 and
    // 0.22.
    if (grown < 0.8) return;
    for (auto [x, y] : {std::pair{-3.6, -2.0}, {0.6, -3.6}, {3.8, -1.6}})
        d.ball(foot + Vec3{x, -high + y + 1, 9}, {1.1, 0.9, 1}, {MUSHROOM, 0.4 + breath * 0.1, 0, true});
}

void farm(Drawing& d, double grown, double breath) {
    d.slab({{6, 26}, {38, 26}, {36, 31}, {8, 31}}, 4, 1, {BRASS, -0.04, 0.4}, {0, -0.3, 1});
    d.ball({22, 26, 2}, {13, 3, 4}, {EARTH, -0.06});
    if (grown > 0) mushroom(d, {22, 25, 6}, grown, breath);
    // Two mushrooms that are always small.
    for (auto [x, size] : {std::pair{13.0, 0.28}, {31.0, 0.22}}) mushroom(d, {x, 25.4, 5}, size, 0);
    // The distance from the middle of the bell, scaled so that it is 1 on the rim. Glass is drawn
    // from 0.93 to 1, and the glint lies on a narrow ring inside, at the upper left.
    auto edge = [](double x, double y) { return std::hypot((x - 22) / 15.5, (y - 17) / 15.0); };
    d.fill([=](int x, int y) {
        double far = edge(x + 0.5, y + 0.5);
        if (y > 25 || far > 1.0 || y < 2) return Pixel{};
        if (far > 0.93) return pixel(GLASS, 5, 190);
        bool isGlint = far > 0.74 && far < 0.82 && x < 14 && y < 15;
        return isGlint ? pixel(GLASS, 7, 200) : Pixel{};
    });
    d.ball({22, 2.4, 12}, {2, 1.8, 2}, {BRASS, 0.08, 0.6});
}

const Recipe RECIPE([](Album& album) {
    // A breath starts and ends at 0, so the clips can follow each other without a jump. "ready"
    // breathes twice as deeply as "idle".
    auto breath = [](double t) { return std::sin(t * 2 * std::numbers::pi); };
    auto& sheet = album.sheet("farm", 44, 32);
    sheet.animation("empty", 1).draw([](Drawing& d, double) { farm(d, 0, 0); });
    sheet.animation("grow", 10, 12, Once).draw([](Drawing& d, double t) { farm(d, 0.1 + 0.9 * t, 0); });
    sheet.animation("ready", 10, 10, Once).draw([=](Drawing& d, double t) { farm(d, 1, 2 * breath(t)); });
    sheet.animation("idle", 10, 8, Once).draw([=](Drawing& d, double t) { farm(d, 1, breath(t)); });
});
} // namespace
