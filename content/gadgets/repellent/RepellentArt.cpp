// A copper still: a glass belly in which the fluid climbs, a swan's neck and a cooler in its Kolv's metal.
// Also the spray and the mists.
#include "content/gadgets/BarArt.h"
#include <algorithm>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The size is that of the room between the shredder and the lowest arch of the Kolv's hall.
constexpr int WIDTH = 32, HEIGHT = 25, STEPS = 14;
// The loop in RECIPE picks from this by index but counts the names from 1, so TRIMS[0] is the
// metal of "kolv1". Its bound of 4 has to match the number of entries.
constexpr Material TRIMS[] = {TRIM, STEEL, PLATE, DOME};

// `full` is the fluid's level from 0 to 1. `t` moves just the bubbles and the spray, so it has no
// effect while `boils` and `sprays` are both false.
void distillery(Drawing& d, Material metal, double full, double t, bool boils, bool sprays) {
    Vec3 belly{11, 14.5, 0};
    d.ball(belly, {8.4, 8, 4}, {GLASS, -0.22, 0});
    if (full > 0.02) {
        // `top` cuts the fluid off at its surface. Its ball spans y 7.5 to 21.5, so the surface
        // climbs from 21.5 when empty to 8.5 when full. It goes back to 0 afterwards, or the
        // shapes that follow would be cut as well.
        d.top = 21.5 - full * 13;
        d.ball(belly + Vec3{0, 0, 2}, {7.4, 7, 5}, {SLIME, boils ? 0.14 : 0.04, 0.7});
        d.top = 0;
    }
    d.ring(belly + Vec3{0, 0, 6}, {8.6, 8.2, 1}, 1, {BRASS, 0.04, 0.6});
    d.capsule({4, 23, 4}, {18, 23, 4}, 1.5, 1.5, {metal, 0, 0.4});
    d.capsule({11, 5.2, 5}, {11, 3.2, 5}, 2, 1.5, {BRASS, 0.06, 0.6});
    d.capsule({11, 3, 4}, {20, 2.2, 4}, 1.4, 1.2, {BRASS, 0.04, 0.6});
    d.capsule({20, 2.2, 4}, {25, 8, 4}, 1.2, 1.1, {BRASS, 0.02, 0.6});
    d.slab({{21, 9}, {29, 9}, {28, 24}, {22, 24}}, 4, 1.3, {metal, 0, 0.5}, {-0.1, -0.1, 1});
    for (int coil = 0; coil < 3; ++coil)
        d.capsule({21, 12.5 + coil * 4, 8}, {29, 11.5 + coil * 4, 8}, 0.9, 0.9, {BRASS, 0.08, 0.6});
    if (boils)
        for (int bubble = 0; bubble < 5; ++bubble) {
            // The offset of 0.2 spreads the five bubbles over the cycle, and fmod sends them back
            // to the bottom: bubble 4 at t = 0.5 stands at 0.3. The climb scales with the level,
            // 10 pixels when full and 1.5 at 0.15.
            double rise = std::fmod(t + bubble * 0.2, 1), size = 0.7 + 0.5 * grain(bubble, 1, 5);
            d.ball({6.5 + bubble * 2.3, 20 - rise * 10 * full, 12}, {size, size, 1}, {SLIME, 0.3, 0, true});
        }
    if (!sprays) return;
    for (int puff = 0; puff < 6; ++puff) {
        // Six puffs, a sixth of a cycle apart, climb from y 8 to the top edge while their half
        // width grows from 1 to 2.6.
        double rise = std::fmod(t + puff / 6.0, 1);
        d.ball({25 + std::sin((rise + puff) * TURN) * 2.5, 8 - rise * 8, 12}, {1 + rise * 1.6, 0.8 + rise, 1},
               {SLIME, 0.24 - rise * 0.1, 0, true});
    }
}

void haze(Album& album, const char* name, Material material) {
    album.picture(name, 40, 22, [=](Drawing& d) {
        d.fill([=](int x, int y) {
            // Distance from the middle, 1 at the rim of an ellipse, with noise that frays the
            // outline. The alpha falls with it, from 95 at 0.5 to 30 near 1; beyond that the pixel
            // stays empty.
            double far =
                std::hypot((x - 19.5) / 20, (y - 10.5) / 11) + (noise(x / 7.0, y / 5.0, 3) - 0.5) * 0.5;
            return far < 1 ? pixel(material, far < 0.45 ? 7 : 6, int(130 * (1 - far) + 30)) : Pixel{};
        });
    });
}

const Recipe RECIPE([](Album& album) {
    auto& still = album.sheet("still", WIDTH, HEIGHT);
    for (int kolv = 0; kolv < 4; ++kolv) {
        std::string id = "kolv" + std::to_string(kolv + 1);
        Material metal = TRIMS[kolv];
        // Here t is the level itself; the two animations below hold the level fixed and use t for
        // the motion.
        still.animation("filling_" + id, STEPS, 10, Once).draw([=](Drawing& d, double t) {
            distillery(d, metal, t, 0, false, false);
        });
        still.animation("ready_" + id, 8, 9).draw([=](Drawing& d, double t) {
            distillery(d, metal, 1, t, true, false);
        });
        still.animation("spray_" + id, 8, 12).draw([=](Drawing& d, double t) {
            distillery(d, metal, 0.15, t, true, true);
        });
    }
    album.sheet("spinner", 10, 10).animation("default", 6, 14).draw([](Drawing& d, double t) {
        d.ring({5, 5, 0}, {3.6, 3.6, 1}, 0.8, {BRASS, 0.06, 0.6});
        for (int blade = 0; blade < 3; ++blade) {
            double angle = (blade + t) * TURN / 3;
            d.capsule({5, 5, 2}, {5 + std::cos(angle) * 3, 5 + std::sin(angle) * 3, 2}, 0.9, 0.7,
                      {STEEL, 0.2, 0.6});
        }
    });
    album.sheet("overcharge", WIDTH, HEIGHT).animation("default", 8, 12).draw([](Drawing& d, double t) {
        for (int spark = 0; spark < 6; ++spark) {
            // One cycle moves a spark by a third of a turn, to the place of the next but one of
            // the six, so the places match when the loop starts again.
            double angle = (t / 3 + spark / 6.0) * TURN,
                   size = 0.8 + 0.5 * std::sin((t + spark * 0.4) * TURN);
            d.ball({11 + std::cos(angle) * 9.4, 14.5 + std::sin(angle) * 8.8, 14}, {size, size, 1},
                   {LAMP, 0.28, 0, true});
        }
    });
    album.picture("drop", 12, 14, [](Drawing& d) {
        d.ball({6, 9, 0}, {4.4, 4.2, 4}, {SLIME, 0.1, 0.8});
        d.capsule({6, 6, 0}, {6, 1.6, 0}, 2.8, 0.4, {SLIME, 0.1, 0.4});
    });
    album.picture("glitter", 5, 5,
                  [](Drawing& d) { d.stamp(0, 0, SLIME, {"..6..", ".676.", "67776", ".676.", "..6.."}); });
    album.picture("puff", 7, 7, [](Drawing& d) {
        d.stamp(0, 0, SLIME, {"..566..", ".56776.", "5677766", "5667765", "4566655", ".45555.", "..444.."});
    });
    haze(album, "sour", LAMP), haze(album, "cold", WATER);
    barHud(album, SLIME, {"...66...", "..6665..", ".666554.", ".655544.", "..4444.."});
    liquid(album, "brew", 4, SLIME, 3), liquid(album, "ready", 4, SLIME, 5);
});
} // namespace
