// The pictures of a blow against the hull.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
// Draws eight rays that shoot outward and thin away around a ball that shrinks and vanishes
// halfway through.
constexpr double TURN = 2 * std::numbers::pi;

const Recipe RECIPE([](Album& album) {
    album.sheet("blow", 36, 36).animation("default", 6, 20, Once).draw([](Drawing& d, double t) {
        d.outlined = false;
        Vec3 middle{18, 18, 0};
        double thick = 2.6 * (1 - t);
        // Reached at about t = 0.85, so the last moments stay empty.
        if (thick < 0.4) return;
        for (int ray = 0; ray < 8; ++ray) {
            // Long and short rays alternate: at t = 0.5 they reach 12.75 and 8.5.
            double angle = (ray + 0.35) * TURN / 8, reach = (ray % 2 ? 10 : 15) * (0.6 + 0.5 * t);
            Vec3 way{std::cos(angle), std::sin(angle), 0};
            d.capsule(middle + way * (reach * t), middle + way * reach, thick, 0.4,
                      {BONE, 0.3 - t * 0.3, 0, true});
        }
        if (t < 0.5) d.ball({18, 18, 4}, {6 * (1 - t), 6 * (1 - t), 1}, {BONE, 0.5, 0, true});
    });
});
} // namespace
