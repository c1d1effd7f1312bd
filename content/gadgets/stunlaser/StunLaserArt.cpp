// A small pink lamp between two steel lids, which close over it when it is switched off. A gauge sits in its
// neck.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int WIDTH = 32, HEIGHT = 36;
constexpr double CIRCLE = 2 * std::numbers::pi, MIDDLE = WIDTH / 2.0, RAIL_Y = 28;

// Open moves the lids, from 0 for closed to 1 for wide open, and bright is added to the light of
// the bulb. Its size grows with the stage: 4.2, 5 and 5.8.
void lamp(Drawing& d, int stage, double open, double bright) {
    double size = 3.4 + stage * 0.8, bulb = 8.5;
    d.capsule({MIDDLE, 14, 2}, {MIDDLE, RAIL_Y - 4, 2}, 4, 4.8, {BRASS, -0.04, 0.5});
    d.capsule({MIDDLE - 7, RAIL_Y - 1, 8}, {MIDDLE + 7, RAIL_Y - 1, 8}, 2.2, 2.2, {TRIM, 0, 0.4});
    // The bulb is dark until the lids are more than half open. It glows only above a brightness of
    // 0.1, which of the poses below just "shoot_" exceeds.
    d.ball({MIDDLE, bulb, 5}, {size, size, size},
           {CORE, open > 0.5 ? 0.1 + bright : -0.2, 0.9, bright > 0.1});
    for (double side : {-1.0, 1.0}) {
        // For stage 1 the tips of the lids move from about 1.5 to 5 pixels beside the middle.
        double out = size * (0.35 + open * 0.85);
        d.capsule({MIDDLE + side * 4, 13.5, 8}, {MIDDLE + side * out, bulb - size * 0.7, 8}, 1.8, 1.1,
                  {STEEL, 0.06, 0.6});
    }
    // The lights are centred: one at 0, two at -2 and 2, three at -4, 0 and 4. Dividing by 2.0
    // keeps the half steps that an even number needs.
    for (int i = 0; i < stage; ++i) // a light on the sledge for each stage
        d.ball({MIDDLE + (i - (stage - 1) / 2.0) * 4, RAIL_Y - 1, 12}, {1.3, 1.3, 1}, {CORE, 0.25, 0, true});
    // A slot of 4 by 11 pixels, the size of the "gauge" picture and of GAUGE_HEIGHT in
    // StunLaser.cpp.
    for (int y = 13; y < 24; ++y)
        for (int x = 14; x < 18; ++x) d.dot(x, y, RUBBER, 1);
}

// The pixel of a flat bubble with a bright rim.
Pixel bubble(double x, double y, double radius) {
    // The distance inwards from the rim. The limits below are tested from the outside in, so their
    // order matters.
    double inward = radius - std::hypot(x, y);
    if (inward < 0) return {};
    if (inward < 1.2) return pixel(CORE, 6, 210);
    if (inward < 3) return pixel(CORE, 5, 90);
    return pixel(CORE, 5, int(y) % 4 == 0 ? 60 : 34);
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("lamp", WIDTH, HEIGHT);
    for (int stage = 1; stage <= 3; ++stage) {
        // StunLaser::showState() puts these names together from pose and stage, so each pose needs
        // all three stages. The inner function copies what it uses and doesn't depend on the
        // variables of the loop.
        auto pose = [&](const char* name, int count, double fps, Play play, auto open, auto bright) {
            sheet.animation(name + std::to_string(stage), count, fps, play).draw([=](Drawing& d, double t) {
                lamp(d, stage, open(t), bright(t));
            });
        };
        auto none = [](double) { return 0.0; };
        auto all = [](double) { return 1.0; };
        pose("off_", 1, 10, Loop, none, none);
        // Takes half a second, less than either waking time in StunLaser.cpp, so the lids are open
        // before the beam can start.
        pose("start_", 7, 14, Once, [](double t) { return t; }, [](double t) { return t * 0.1; });
        pose("shutdown_", 6, 12, Once, [](double t) { return 1 - t; }, none);
        // The sine runs through one whole circle, so the loop has no visible seam. The same goes
        // for "shoot_".
        pose("move_", 6, 8, Loop, all, [](double t) { return 0.06 + 0.04 * std::sin(t * CIRCLE); });
        pose("shoot_", 4, 16, Loop, all, [](double t) { return 0.25 + 0.06 * std::sin(t * CIRCLE); });
        // The lids stay a little more than half open, which keeps the bulb out of its dark state,
        // but the negative brightness dims it.
        pose("cooldown_", 1, 10, Loop, [](double) { return 0.6; }, [](double) { return -0.25; });
    }
    album.picture("gauge", 4, 11, [](Drawing& d) {
        d.fill([](int x, int) { return pixel(CORE, x == 1 ? 7 : x == 2 ? 6 : 5); });
    });
    album.picture("beam", 16, 7, [](Drawing& d) { // rings that stand still around a white core
        d.fill([](int x, int y) {
            int off = std::abs(y - 3);
            if (off == 0) return pixel(CORE, 7);
            if (off == 1) return pixel(CORE, 6, 230);
            // The pattern repeats after 8 pixels and so fits twice into the width, which lets
            // copies join without a seam.
            return off == 2 ? pixel(CORE, 5, x % 8 < 3 ? 230 : 110) : pixel(CORE, 5, x % 8 == 1 ? 160 : 40);
        });
    });
    album.sheet("bubble", 122, 122).grid(14, 1, [](Drawing& d, int column, int) {
        // Radii from 8 to 60. stunAround() works out the column from the same first radius and
        // step.
        d.fill([=](int x, int y) { return bubble(x - 60.5, y - 60.5, 8 + column * 4); });
    });
    auto& hit = album.sheet("hit", 28, 28);
    for (int stage = 1; stage <= 3; ++stage)
        hit.animation(std::to_string(stage), 6, 14).draw([=](Drawing& d, double t) {
            d.outlined = false;
            double size = 4 + stage * 1.6;
            // Two rings half a cycle apart, at 0.25 and 0.75 for example. Each shrinks from 1.3 to
            // 0.3 of the size, and fmod() starts it again outside.
            for (double ring : {t, std::fmod(t + 0.5, 1)})
                d.ring({14, 14, 0}, {size * (1.3 - ring), size * (1.3 - ring), 1}, 0.6 + ring * 0.5,
                       {CORE, 0.05 + ring * 0.2, 0, true});
            d.ball({14, 14, 3}, {size * 0.4, size * 0.4, 1}, {CORE, 0.35, 0, true});
        });
    auto puff = [&](const char* name, Material material, double size, bool glows) {
        album.sheet(name, 8, 8).animation("default", 5, 10, Once).draw([=](Drawing& d, double t) {
            d.outlined = false;
            // A spark of radius 2 shrinks towards 0.6 while it fades.
            double radius = size * (1 - t * 0.7);
            d.ball({4, 4, 0}, {radius, radius, 1}, {material, 0.2 - t * 0.2, 0, glows});
        });
    };
    puff("spark", CORE, 2, true);
    puff("smoke", SMOKE, 3, false);
});
} // namespace
