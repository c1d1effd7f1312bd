// Pictures that all Tarrows share: the lamp's light, splinters of rock, the sign of a buff, and the line on
// which they tow.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr int LAMP_RADIUS = 64;

// The lamp's light: rings, each brighter than the one around it, with dithered edges.
Pixel glow(int x, int y) {
    double far = std::hypot(x + 0.5 - LAMP_RADIUS, y + 0.5 - LAMP_RADIUS) / LAMP_RADIUS;
    int ring = int(10 * std::pow(std::max(0.0, 1 - far), 1.4) + weave(x, y) + 0.5); // 0 outside the light
    return pixel(LAMP, 5, ring * 4);
}

// Splinters that fly to the right, out of the hole. The last frame is empty, as the animation stops there.
void drillHit(Drawing& d, double t) {
    if (t >= 1) return;
    double y = d.height / 2.0;
    d.outlined = false;
    if (t < 0.5) d.ball({8 + t * 6, y, 1}, {4.5 - t * 5, 7 - t * 8, 2}, {LAMP, 0.31, 0, true});
    for (int ray = 0; ray < 7; ++ray) {
        double angle = (ray - 3) * 0.42 + grain(ray, 1, 4) * 0.2, far = 5 + t * (11 + grain(ray, 2, 4) * 6);
        Vec3 tip{7 + std::cos(angle) * far, y + std::sin(angle) * far, 2};
        Vec3 tail{7 + std::cos(angle) * far * (0.35 + t * 0.5), y + std::sin(angle) * far * (0.35 + t * 0.5),
                  2};
        d.capsule(tail, tip, 0.5, 1.2 - t * 0.8, {ray % 3 ? LAMP : FIRE, 0.25 - t * 0.2, 0, true});
    }
}

const Recipe RECIPE([](Album& album) {
    album.sheet("spark", 8, 8).animation("default", 5, 14, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        d.ball({4, 4, 0}, {1.2 - t * 0.7, 1.2 - t * 0.7, 1}, {LAMP, 0.34 - t * 0.3, 0, true});
    });
    album.sheet("drill_hit", 32, 32).animation("hit", 5, 24, Once).draw(drillHit);
    album.picture("light", 2 * LAMP_RADIUS, 2 * LAMP_RADIUS, [](Drawing& d) { d.fill(glow); });
    // Two arrows that move upward beside a Tarrow with a buff.
    album.sheet("buffed", 32, 32).animation("default", 10, 12).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int i = 0; i < 2; ++i) {
            double share = std::fmod(t + i * 0.5, 1.0), side = i ? 1 : -1;
            double x = 16 + side * 13, y = 27 - share * 20, size = 2.6 * std::sin(share * std::numbers::pi);
            d.capsule({x, y - size, 0}, {x - size, y + size * 0.5, 0}, 0.8, 0.7, {BEACON, 0.2, 0, true});
            d.capsule({x, y - size, 0}, {x + size, y + size * 0.5, 0}, 0.8, 0.7, {BEACON, 0.2, 0, true});
        }
    });
    // A piece of the line, which is repeated: a bead, and the thread to the next one.
    album.picture("carryline/carryline", 6, 3, [](Drawing& d) {
        for (int x = 0; x < 6; ++x) d.dot(x, 1, BEACON, x < 2 ? 6 : 3);
        for (int x = 0; x < 2; ++x)
            for (int y : {0, 2}) d.dot(x, y, BEACON, y ? 3 : 5);
    });
    // The end of a broken line, which curls back and falls apart. The game turns it toward the lost load.
    album.sheet("carryline/carryline_break", 40, 16)
        .animation("default", 7, 18, Once)
        .draw([](Drawing& d, double t) {
            d.outlined = false;
            for (int bead = 0; bead < 7; ++bead) {
                double along = bead / 6.0, late = std::max(0.0, t - along * 0.25);
                double x = 4 + along * 32 * (1 - t * 0.35), y = 8 + std::sin(along * 7 + t * 9) * 5 * t;
                double size = 1.5 - late * 1.8;
                if (size > 0.4) d.ball({x, y, 0}, {size, size, 1}, {BEACON, 0.22 - t * 0.4, 0, true});
            }
        });
});
} // namespace
