// A teleporter: the pod, a violet lens in a ring; its cradle at home; and the effects of an arrival.
#include "content/drop/Outline.h"
#include <cmath>
#include <numbers>

namespace {
// Draws the pod, its cradle, the light in the cradle and the flash of a teleport. The drawing
// functions get the time t as a share of the animation and work out sizes, angles and brightness
// from it alone, so no frame depends on the one before. The recipe at the end binds them to sheets
// and speeds.
constexpr double TURN = 2 * std::numbers::pi;
constexpr int PICTURE_SIZE = 26;

// The pod. `awake`: 0 asleep, 1 at work, when the arms of its ring turn.
void pod(Drawing& d, double t, double awake) {
    // Swings between 0 and 1 once per loop, from 0.5 at t = 0.
    double breath = 0.5 + 0.5 * std::sin(t * TURN), middle = PICTURE_SIZE / 2.0;
    d.ball({middle, middle, 0}, {6.4, 6.4, 4},
           {PORTAL, -0.1 + awake * (0.12 + breath * 0.1), 0.8, awake > 0});
    if (awake > 0)
        d.ball({middle, middle, 6}, {1.6 + breath * awake * 2.4, 1.8 + breath * awake * 2.4, 2},
               {PORTAL, 0.32, 0, true});
    d.ring({middle, middle, 5}, {7.6 + breath * 0.5, 7.6 + breath * 0.5, 1}, 1.3, {STEEL, 0.04, 0.6});
    for (int arm = 0; arm < 4; ++arm) {
        // At work the ring makes a quarter turn per loop. With four equal arms that looks just
        // like the start, so the loop closes without a jump. The ready pod passes 0.5 and keeps
        // its arms still.
        double angle = (arm + 0.5 + (awake > 0.9 ? t : 0)) * TURN / 4;
        Vec3 way{std::cos(angle), std::sin(angle), 0}, foot{middle, middle, 7};
        d.capsule(foot + way * 7, foot + way * (9.4 + breath * 0.6), 1.7, 1.1, {BRASS, 0.04, 0.5});
    }
}

void cradle(Drawing& d, double t) {
    d.slab({{6, 26}, {38, 26}, {41, 31.4}, {3, 31.4}}, 2, 1.4, {PLATE, -0.02, 0.4}, {0, -0.3, 1});
    d.ring({22, 14, 0}, {13, 13, 1}, 1.6, {STEEL, -0.04, 0.5}, 2.4, 7.0);
    for (double side : {-1.0, 1.0}) {
        d.capsule({22 + side * 12, 26, 3}, {22 + side * 13, 17, 3}, 1.8, 1.4, {BRASS, 0.02, 0.5});
        // The two sides are half a loop apart, so one lamp brightens while the other dims.
        double glow = 0.1 + 0.12 * std::sin((t + side * 0.25) * TURN);
        d.ball({22 + side * 13, 15.4, 6}, {1.7, 1.7, 1.4}, {PORTAL, 0.1 + glow, 0, true});
    }
}

// The light in the cradle's ring while it works: rings that shrink into a bright middle.
void charge(Drawing& d, double t) {
    d.outlined = false;
    d.ball({13, 13, 0}, {11.4, 11.4, 1}, {PORTAL, 0, 0, true});
    // Three rings about a third of a loop apart. Each shrinks and thickens as its share grows: at
    // 0.5 the radius is 5.5 and the thickness 1.5. fmod sends a finished ring back to the rim.
    for (double ring : {t, std::fmod(t + 0.34, 1), std::fmod(t + 0.67, 1)})
        d.ring({13, 13, 2}, {11 * (1 - ring), 11 * (1 - ring), 1}, 1 + ring,
               {PORTAL, 0.1 + ring * 0.2, 0, true});
    d.ball({13, 13, 4}, {3.4, 3.4, 1}, {PORTAL, 0.34, 0, true});
}

const Recipe RECIPE([](Album& album) {
    auto& sprite = album.sheet("pod", PICTURE_SIZE, PICTURE_SIZE);
    sprite.animation("ready", 12, 8).draw([](Drawing& d, double t) { pod(d, t, 0.5); });
    sprite.animation("active", 10, 18).draw([](Drawing& d, double t) { pod(d, t, 1); });
    sprite.animation("cooldown", 1).draw([](Drawing& d, double) { pod(d, 0, 0); });
    auto& lines = album.sheet("outline", PICTURE_SIZE, PICTURE_SIZE);
    // At t = 0.25 breath is 1 and the ring is at its widest, so the outline also encloses the pod
    // when it breathes out.
    auto still = [](Drawing& d, double) { pod(d, 0.25, 0); };
    lines.animation("focus", 1).draw([=](Drawing& d, double t) { outline(d, still, t, TAKE_IT); });
    lines.animation("carried", 1).draw([=](Drawing& d, double t) { outline(d, still, t, TAKEN); });
    album.sheet("station", 44, 32).animation("default", 10, 7).draw(cradle);
    album.sheet("charge", PICTURE_SIZE, PICTURE_SIZE).animation("default", 8, 16).draw(charge);
    album.picture("mote", 4, 4, [](Drawing& d) { d.stamp(0, 0, PORTAL, {".66.", "6776", "6776", ".66."}); });
    // The arrival: a ring runs outward and thins, and motes fly inward to the player.
    album.sheet("teleport_effect", 64, 64).animation("default", 10, 20, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        d.outlined = false;
        // The root makes the ring fast at first: radius 6 at the start, 17 after a quarter, 28 at
        // the end.
        double reach = 6 + 22 * std::sqrt(t), thick = 2.6 * (1 - t);
        if (thick > 0.3) d.ring({32, 32, 0}, {reach, reach, 1}, thick, {PORTAL, 0.3 - t * 0.2, 0, true});
        // Stops before t = 0.5, where the width would reach 0 and then turn negative.
        if (t < 0.45) d.ball({32, 32, 1}, {11 - t * 22, 13 - t * 20, 2}, {PORTAL, 0.34, 0, true});
        for (int mote = 0; mote < 9; ++mote) {
            double angle = mote * 2 * std::numbers::pi / 9 + grain(mote, 1, 7);
            // The distance falls to 0 while the size follows half a sine wave, largest at half
            // time, so motes neither pop up nor vanish abruptly.
            double far = (26 + grain(mote, 2, 7) * 4) * (1 - t), size = 1.5 * std::sin(t * std::numbers::pi);
            if (size > 0.4)
                d.ball({32 + std::cos(angle) * far, 32 + std::sin(angle) * far, 2}, {size, size, 1},
                       {PORTAL, 0.26, 0, true});
        }
    });
});
} // namespace
