// A pot-bellied stove, its chimney, and what burns in both.
#include "art/Album.h"
#include "content/map/tile/OreArt.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// Draws a flame out of two capsules: a wide one, and a brighter one of half the height in front of
// it. The seed shifts the phase, so that neighbouring flames don't move in step.
void tongue(Drawing& d, Vec3 foot, double high, Material fire, double t, int seed) {
    double sway = std::sin((t + seed * 0.37) * TURN) * high * 0.16;
    // The height varies between 0.7 and 1 of `high`. Both waves complete whole turns while t goes
    // from 0 to 1, so a looping flame shows no jump.
    double tall = high * (0.85 + 0.15 * std::sin((t * 2 + seed * 0.21) * TURN));
    d.capsule(foot, foot + Vec3{sway, -tall, 0}, high * 0.3, 0.5, {fire, 0.06, 0, true});
    d.capsule(foot + Vec3{0, 0, 3}, foot + Vec3{sway * 0.5, -tall * 0.5, 3}, high * 0.16, 0.4,
              {fire, 0.36, 0, true});
}

void stove(Drawing& d, double t, bool isDouble, bool iron, bool water) {
    for (double side : {-1.0, 1.0})
        d.capsule({22 + side * 6, 28, 0}, {22 + side * 8, 31, 0}, 1.2, 1, {STEEL, -0.1, 0.4});
    d.capsule({22, 1, -2}, {22, 10, -2}, 3, 3, {STEEL, -0.06, 0.5});
    if (isDouble) {
        d.capsule({30, 1, -3}, {30, 14, -3}, 2, 2, {BRASS, -0.06, 0.5});
        d.capsule({30, 14, -3}, {26, 18, -3}, 2, 2, {BRASS, -0.06, 0.5});
    }
    d.ball({22, 19, 0}, {10, 10, 7}, {RUBBER, 0.08, 0.6});
    d.capsule({15, 10.5, 2}, {29, 10.5, 2}, 1.5, 1.5, {BRASS, 0.02, 0.5});
    d.capsule({14, 27.5, 2}, {30, 27.5, 2}, 1.5, 1.5, {BRASS, -0.02, 0.5});
    d.ball({22, 19.5, 6}, {6.4, 5.4, 2}, {EARTH, -0.5}); // the stove's mouth
    // A cold stove gets no flames, and nothing else here depends on t, so one frame is enough for
    // it.
    for (int i = 0; i < 3 && (iron || water); ++i) {
        // With both fuels, the flames at 0 and 1 are orange and the one at 2 is blue.
        bool blue = water && (!iron || i == 2);
        tongue(d, {18.6 + i * 3.4, 23.6, 9}, 6.5, blue ? WATER : FIRE, t, i);
    }
    // Bars in front of the mouth.
    for (double x : {18.0, 22.0, 26.0}) d.capsule({x, 15, 14}, {x, 24, 14}, 0.7, 0.7, {STEEL, 0.06, 0.5});
}

const Recipe RECIPE([](Album& album) {
    // FurnaceStation::showFire puts the same names together, such as "double_both", so a change
    // here needs one there.
    auto& sheet = album.sheet("stove", 44, 32);
    for (bool isDouble : {false, true})
        for (auto [name, iron, water] : {std::tuple{"cold", false, false},
                                         {"iron", true, false},
                                         {"water", false, true},
                                         {"both", true, true}})
            sheet.animation((isDouble ? "double_" : "single_") + std::string(name), iron || water ? 8 : 1, 10)
                .draw([=](Drawing& d, double t) { stove(d, t, isDouble, iron, water); });
    for (auto [name, ore] : {std::pair{"lump_iron", Ore::Iron}, {"lump_water", Ore::Water}})
        album.picture(name, 10, 8, [ore](Drawing& d) { orePiece(d, ore, {5, 4, 2}, 2.6, 5); });

    album.sheet("chimney", 16, 60).animation("default", 6, 10).draw([](Drawing& d, double t) {
        // The pipe runs on to 62 in a picture of 60, so its round end is cut off.
        d.capsule({8, 8, 0}, {8, 62, 0}, 4, 4, {STEEL, -0.08, 0.4});
        for (double y : {22.0, 40.0}) d.capsule({4, y, 4}, {12, y, 4}, 1.2, 1.2, {BRASS, -0.06, 0.4});
        double shake = std::sin(t * TURN) * 0.5; // the lid rattles over the heat
        d.capsule({3, 4 + shake, 4}, {13, 4 - shake, 4}, 1.6, 1.6, {BRASS, 0.04, 0.5});
    });
    for (auto [name, fire] : {std::pair{"flame_iron", FIRE}, {"flame_water", WATER}})
        album.sheet(name, 12, 18).animation("default", 8, 12).draw([fire](Drawing& d, double t) {
            // With the foot at 15 and a height of 11, the tip moves between 7.3 and 4.
            tongue(d, {6, 15, 0}, 11, fire, t, 1);
        });
});
} // namespace
