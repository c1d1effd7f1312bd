// A tree of slate: a stem with a branch to each fruit, and veins of light in its bark.
#include "art/Album.h"
#include "content/gadgets/mineraltree/TreeShape.h"
#include "content/map/tile/OreArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr int WIDTH = 96, HEIGHT = 92;
constexpr double MIDDLE = WIDTH / 2.0, FOOT = HEIGHT;

// The branch bends at one joint, moved sideways by bend and down by 0.4 of its size. It tapers
// evenly over both halves: a thickness of 4 becomes 3 at the joint and 2 at the tip.
void limb(Drawing& d, Vec3 from, Vec3 to, double thick, double bend, int seed) {
    Vec3 middle = (from + to) * 0.5 + Vec3{bend, std::abs(bend) * 0.4, 0};
    Ink bark{ROCK, 0.3, 0.5};
    d.capsule(from, middle, thick, thick * 0.75, bark);
    d.capsule(middle, to, thick * 0.75, thick * 0.5, bark);
    // Without this shift to the front by the full thickness, the bark would cover the vein.
    Vec3 up{0, 0, thick}; // a bright vein along the front of the branch
    d.capsule(from + up, middle + up, 0.6, 0.5, {CRYSTAL, 0.12 + 0.1 * grain(seed, 1, 8), 0, true});
    d.capsule(middle + up, to + up, 0.5, 0.4, {CRYSTAL, 0.2, 0, true});
}
void leaf(Drawing& d, Vec3 at, double turn, double size) { // leaves are thin plates of stone
    // side is way turned by a right angle and shortened to 0.35, so the plate is widest halfway
    // along and pointed at both ends.
    Vec3 way{std::cos(turn) * size, std::sin(turn) * size, 0}, side{-way.y * 0.35, way.x * 0.35, 0};
    d.slab({at, at + way * 0.5 + side, at + way, at + way * 0.5 - side}, at.z + 2, 1,
           {MOSS, 0.1 + 0.1 * std::sin(turn * 5), 0.5}, {0.2, -0.5, 1});
}

void stem(Drawing& d, double t) {
    // Rounding gives the whole frame number even if t * 8 comes out slightly below it.
    int frame = int(std::lround(t * 8)); // 0 to 5: it grows; 6 and 7: the two largest stages
    int fruits = std::max(1, frame - 4);
    // Up to frame 5 the stem grows in sixths: frame 2 has grown 0.5 and is 16 pixels high. From
    // there on only the number of fruits changes the size, so frame 7 is 52 high and 5.6 thick.
    double grown = std::min(1.0, (frame + 1) / 6.0), high = (fruits == 3   ? 52
                                                             : fruits == 2 ? 34
                                                                           : 32) *
                                                            grown;
    double thick = 2 + grown * 1.2 + fruits * 0.8;
    Vec3 foot{MIDDLE, FOOT - 1, 0}, top{MIDDLE - 2, FOOT - high, 0};
    for (double side : {-1.0, 1.0})
        d.capsule(foot, foot + Vec3{side * (4 + thick), 1, -1}, thick * 0.8, 0.8, {ROCK, 0.2, 0.3});
    limb(d, foot, top, thick, fruits == 1 ? 3 : -3, frame);
    // Frame 5 is the first with a branch. Frames 5, 6 and 7 have 1, 2 and 3 of them.
    if (frame >= 5)
        for (int i = 0; i < fruits; ++i) {
            // The row depends on the number of fruits. The branch ends 6 pixels above the fruit's
            // place, so the fruit hangs below its tip. These places must stay those of
            // TreeShape.h, or the branches miss the fruits.
            Vec2 place = FRUIT_PLACES[size_t(fruits - 1)][size_t(i)];
            Vec3 end{MIDDLE + place.x, FOOT + place.y - 6, 2},
                start = foot + (top - foot) * (fruits == 3 && i == 1 ? 0.95 : 0.55);
            limb(d, start, end, thick * 0.55, place.x > 0 ? 2 : -2, frame + i);
            for (int k = 0; k < 4; ++k) leaf(d, end + Vec3{0, 0, 2}, -2.9 + k * 0.9, 6);
        }
    // The leaves fan out over the upper side, from -3 to -0.1 radians: the last k is 1 + frame,
    // which adds the full 2.9.
    for (int k = 0; k < 2 + frame; ++k)
        leaf(d, top + Vec3{0, 0, 3}, -3 + k * 2.9 / (1 + frame), 4 + 4 * grown);
}

const Recipe RECIPE([](Album& album) {
    album.sheet("stem", WIDTH, HEIGHT).animation("default", 8).draw(stem);
    auto& fruit = album.sheet("fruit", 24, 24);
    for (auto [name, ore] : {std::pair{"iron", Ore::Iron}, {"water", Ore::Water}, {"sand", Ore::Sand}})
        fruit.animation(name, 8, 8).draw([ore](Drawing& d, double t) {
            // The shine is 0 at both ends of the loop and 1 in its middle, so the repeat shows no
            // jump.
            double shine = 0.5 - 0.5 * std::cos(t * 2 * std::numbers::pi);
            d.capsule({12, 4, 0}, {12, 7, 0}, 0.8, 0.8, {MOSS, 0.1});
            orePiece(d, ore, {12, 12, 2}, 4.6, 3);
            orePiece(d, ore, {9, 14, 4}, 2.6, 21);
            orePiece(d, ore, {15, 14, 4}, 2.6, 33);
            for (int i = 0; i < 3; ++i) {
                // The three lights are a third of a turn apart and make one full round per loop,
                // which also hides the repeat.
                double angle = (t + i / 3.0) * 2 * std::numbers::pi;
                d.ball({12 + std::cos(angle) * 8, 12.5 + std::sin(angle) * 6, 8}, {0.8, 0.8, 1},
                       {oreMaterial(ore), 0.1 + 0.3 * shine, 0, true});
            }
        });
});
} // namespace
