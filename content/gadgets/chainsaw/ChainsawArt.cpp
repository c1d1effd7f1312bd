// A toothed disc in a fork, larger with each upgrade.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int WIDTH = 52, HEIGHT = 64;
constexpr double TURN = 2 * std::numbers::pi, MIDDLE = WIDTH / 2.0, RAIL_Y = 42;
constexpr double RADII[] = {9, 12, 14, 16};

void saw(Drawing& d, int stage, double turn) {
    // The disc's lower edge stays 4 pixels above the rail at each stage, so a larger blade grows
    // upward.
    double radius = RADII[stage - 1], y = RAIL_Y - 4 - radius;
    int teeth = 8 + stage * 2;
    for (int i = 0; i < teeth; ++i) {
        // `turn` counts teeth, not rounds: at 1 each tooth stands where the next one was. The fast
        // loop thus needs just one such step to look like steady turning.
        double angle = (i + turn) * TURN / teeth;
        auto at = [&](double lean, double far) {
            return Vec3{MIDDLE + std::cos(angle + lean) * far, y + std::sin(angle + lean) * far, 0};
        };
        d.slab({at(-0.16, radius - 2), at(0.16, radius - 2), at(0.2, radius + 2.4)}, 2, 0.6,
               {STEEL, 0.16, 0.6});
    }
    d.ball({MIDDLE, y, 3}, {radius - 0.5, radius - 0.5, 2}, {STEEL, -0.02, 0.7});
    for (int hole = 0; hole < 3; ++hole) {
        // The factor makes the holes turn by the same angle as the teeth: `turn` * TURN / `teeth`.
        double angle = (hole + turn * 3 / teeth) * TURN / 3;
        d.ball({MIDDLE + std::cos(angle) * radius * 0.55, y + std::sin(angle) * radius * 0.55, 6},
               {1.8, 1.8, 1}, {STEEL, -0.3});
    }
    for (double side : {-1.0, 1.0})
        d.capsule({MIDDLE + side * 2.6, y, 8}, {MIDDLE + side * 6, RAIL_Y, 8}, 1.7, 2,
                  {stage > 2 ? DANGER : BRASS, 0.02, 0.4});
    d.ball({MIDDLE, y, 10}, {3, 3, 2}, {TRIM, 0.06, 0.5});
    d.capsule({MIDDLE - 8, RAIL_Y + 1, 9}, {MIDDLE + 8, RAIL_Y + 1, 9}, 2.2, 2.2, {PLATE, 0, 0.4});
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("saw", WIDTH, HEIGHT);
    for (int stage = 1; stage <= 4; ++stage) {
        auto name = [=](const char* kind) { return kind + std::to_string(stage); };
        sheet.animation(name("idle_"), 1).draw([=](Drawing& d, double) { saw(d, stage, 0); });
        sheet.animation(name("run_slow_"), 8, 12, Once).draw([=](Drawing& d, double t) {
            // Three whole teeth, so the toothed edge ends as it stands at rest and fits whatever
            // picture follows.
            saw(d, stage, t * 3);
        });
        sheet.animation(name("run_"), 4, 20).draw([=](Drawing& d, double t) { saw(d, stage, t); });
    }
});
} // namespace
