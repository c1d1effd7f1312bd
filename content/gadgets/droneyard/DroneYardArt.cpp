// The rack on the wall of the Kolv's hall: a berth for each drone, and a hatch below for battle drones and
// parasites. It comes in four metals, for different Kolvs.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int WIDTH = 32, HEIGHT = 32;
// The row of the sheet "rack" picks the metal, and DroneYard::showCount picks the row, so the
// order here decides which Kolv gets which.
constexpr Material METALS[] = {PLATE, STEEL, BRASS, DOME};

void rack(Drawing& d, int berths, Material metal) {
    d.slab({{3, 12}, {29, 12}, {30, 29}, {2, 29}}, 0, 1.5, {metal, -0.02, 0.4}, {0, -0.2, 1});
    d.capsule({3, 29.4, 3}, {29, 29.4, 3}, 1.5, 1.5, {TRIM, 0.04, 0.4});
    for (int berth = 0; berth < 3; ++berth) {
        // Berth centres are 8, 16 and 24; the two dots of each lamp lie on either side of the
        // centre.
        double x = 8.0 + berth * 8;
        bool isUsed = berth < berths;
        d.ball({x, 19, 4}, {3.1, 3.1, 1}, {RUBBER, -0.14, 0.3});
        d.ring({x, 19, 6}, {3.2, 3.2}, 0.8, {isUsed ? TRIM : STEEL, isUsed ? 0.1 : -0.12, 0.5});
        if (isUsed) d.ball({x, 19, 8}, {1.3, 1.3, 1}, {ENERGY, 0.25, 0, true});
        d.dot(int(x) - 1, 25, isUsed ? LAMP : RUBBER, isUsed ? 7 : 2);
        d.dot(int(x), 25, isUsed ? LAMP : RUBBER, isUsed ? 6 : 2);
    }
}

// The hatch below the berths: two leaves that slide aside.
void hatch(Drawing& d, double open) {
    d.slab({{6, 23}, {26, 23}, {26, 29}, {6, 29}}, 9, 0.6, {RUBBER, -0.12, 0.3});
    if (open > 0.2) d.ball({16, 26, 11}, {9 * open, 2.4, 1}, {LAMP, 0.12, 0, true});
    for (double side : {-1.0, 1.0}) {
        // The outer edges stay fixed, so an opening leaf grows narrower: the inner edges go from
        // 15.8 and 16.2 when shut to 7.8 and 24.2 when fully open.
        double inner = 16 + side * (0.2 + open * 8), outer = 16 + side * 10.4;
        d.slab({{inner, 23}, {outer, 23}, {outer, 29}, {inner, 29}}, 13, 1, {STEEL, 0.04, 0.5},
               {side * 0.3, -0.2, 1});
    }
}

const Recipe RECIPE([](Album& album) {
    album.sheet("rack", WIDTH, HEIGHT).grid(3, 4, [](Drawing& d, int column, int row) {
        rack(d, column + 1, METALS[row]);
    });
    auto& nest = album.sheet("nest", WIDTH, HEIGHT);
    nest.animation("none", 1).draw([](Drawing&, double) {});
    nest.animation("idle", 1).draw([](Drawing& d, double) { hatch(d, 0); });
    nest.animation("spawn", 14, 14, Once).draw([](Drawing& d, double t) {
        // The factor 1.5 with the clamp holds the hatch wide open from about t = 0.23 to 0.77, and
        // the sine shuts it again at the end. The yard lets its battle drones out in this stretch.
        hatch(d, std::clamp(std::sin(t * TURN / 2) * 1.5, 0.0, 1.0));
    });
    auto& glow = album.sheet("overcharge", WIDTH, HEIGHT);
    glow.animation("inactive", 1).draw([](Drawing&, double) {});
    glow.animation("active", 6, 14).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int bolt = 0; bolt < 3; ++bolt) {
            // The arcs climb a third of a cycle apart, and each starts again at the bottom after
            // rising 14 pixels, so the loop closes without a jump.
            double at = std::fmod(t + bolt / 3.0, 1);
            Vec3 last{4, 28 - at * 14, 9};
            for (int i = 1; i <= 5; ++i) {
                // The fifth joint gets no offset, so the arc ends at x = 28, level with its start.
                // The added 0.5 rounds t * 6 to the nearest frame.
                Vec3 next{4 + i * 4.8,
                          28 - at * 14 + (i < 5 ? (grain(i, int(t * 6 + 0.5), bolt) - 0.5) * 5 : 0), 9};
                d.capsule(last, next, 0.7, 0.7, {LAMP, 0.28 - at * 0.1, 0, true});
                last = next;
            }
        }
    });
    album.picture("slot", 5, 5,
                  [](Drawing& d) { d.stamp(0, 0, PANEL, {".222.", "21112", "21112", "21112", ".222."}); });
    album.picture("charge", 5, 5,
                  [](Drawing& d) { d.stamp(0, 0, LAMP, {".777.", "76667", "76567", "65556", ".555."}); });
});
} // namespace
