// The shifter: two husks around a lens. While it charges, the lens fills with light, and the husks open.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The middle of the body, around which it turns and shrinks.
constexpr double X = 26, Y = 30;

// The defaults give a closed, unlit shifter at rest. `turn` is in radians, and a positive `y`
// moves the body down.
struct Pose {
    double size = 1, stretch = 1; // stretch: higher and thinner above 1
    double open = 0, light = 0;   // open: how far the husks are apart; light: how full the lens is
    double turn = 0, y = 0;
    bool awake = true;
};

void shifter(Drawing& d, const Pose& p) {
    // Stretching keeps the area: with size 1 and stretch 1.25 the body is 0.8 as wide and 1.25 as
    // high.
    double c = std::cos(p.turn), s = std::sin(p.turn), wide = p.size / p.stretch, high = p.size * p.stretch;
    // Takes a point relative to the middle, scales it, then turns it, then shifts it. Scaling
    // comes first, so that the stretch follows the body's own long axis when it is tilted.
    auto at = [&](double x, double y, double z) {
        x *= wide, y *= high;
        return Vec3{X + x * c - y * s, Y + p.y + x * s + y * c, z};
    };
    d.ball(at(0, 0, -4), {7 * wide, 13 * high, 5}, {HIDE, -0.08, 0.2}, p.turn);
    for (double side : {-1.0, 1.0}) {
        // Each husk is 3.4 from the middle when closed and 7.9 at open = 1.
        double out = side * (3.4 + p.open * 4.5);
        d.slab({at(out * 0.3, -21, 0), at(out + side * 4.6, -9, 0), at(out + side * 6, 2, 0),
                at(out + side * 3, 13, 0), at(out * 0.3, 22, 0), at(out - side * 1.6, 8, 0),
                at(out - side * 2.2, -7, 0)},
               side > 0 ? 3 : 5, 2.2 * p.size, {SHELL, side > 0 ? -0.06 : 0.14, 0.5}, {side * 0.8, -0.2, 1});
        for (int barb = 0; barb < 2; ++barb) // a few hanging roots
            d.capsule(at(side * (1 + barb * 2.5), 17, -2), at(side * (2 + barb * 4), 25 - barb * 4, -2),
                      1 * p.size, 0.4, {HIDE, -0.1});
    }
    // The lens grows from 4.4 to 7 with the light, and the glow inside from 1.6 to 5.6, so it
    // stays within the lens.
    double lens = 4.4 + p.light * 2.6;
    d.ball(at(1.2, -1, 9), {lens * p.size, lens * p.size, 3}, {BONE, -0.06, 0.6});
    if (p.awake)
        d.ball(at(1.8, -1, 13), {(1.6 + p.light * 4) * p.size, (1.6 + p.light * 4) * p.size, 1},
               {p.light > 0.75 ? FIRE : DANGER, p.light * 0.3, 0, true});
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("shifter", 52, 62);
    sheet.animation("idle", 8, 9).draw([](Drawing& d, double t) {
        shifter(d, {.open = 0.08 + 0.08 * std::sin(t * TURN), .y = std::sin(t * TURN) * 1.5});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        // The glow is drawn in the first two of the four frames, so it flickers while the
        // animation loops.
        shifter(d, {.open = 0.5, .turn = 0.3 + shake * 0.16, .awake = t < 0.5});
    });
    // `gone` runs from 0, the whole body, to 1, where nothing is drawn. The cross of light is
    // longest at 0.5, with rays of 13, and outlasts the body, which stops at 0.95.
    auto fold = [](Drawing& d, double gone) { // shrinks it to a point with a spark
        if (gone < 0.95)
            shifter(d,
                    {.size = 1 - gone * 0.9, .stretch = 1 + gone * 0.8, .light = gone, .turn = gone * 2.4});
        if (gone > 0.3 && gone < 1) {
            double ray = std::sin(gone * TURN / 2) * 13;
            d.capsule({X - ray, Y, 20}, {X + ray, Y, 20}, 0.8, 0.8, {PORTAL, 0.3, 0, true});
            d.capsule({X, Y - ray, 20}, {X, Y + ray, 20}, 0.8, 0.8, {PORTAL, 0.3, 0, true});
        }
    };
    sheet.animation("teleport_start", 7, 15, Once).draw([=](Drawing& d, double t) { fold(d, t); });
    // The same fold backwards. It starts at 0.98 instead of 1, so that the first frame already
    // shows a tiny spark.
    sheet.animation("teleport_end", 7, 15, Once).draw([=](Drawing& d, double t) { fold(d, 0.98 * (1 - t)); });
    // The shot is fired in frame 28.
    sheet.animation("shoot", 36, 14, Once).draw([](Drawing& d, double t) {
        // In an animation that plays once, t reaches 1 in the last frame, so t * 35 gives the
        // frame number from 0 to 35. The charge is full at frame 27, and `after` counts the frames
        // since the shot.
        double frame = t * 35, full = std::min(1.0, frame / 27), after = std::max(0.0, frame - 28);
        bool isOut = frame > 27.5;
        // The shot throws the husks open to 1.3 and tilts the body back by 0.3. The tilt is gone
        // by frame 33, and the husks are closed in frame 35.
        shifter(d,
                {.open = isOut ? std::max(0.0, 1.3 - after * 0.2) : full,
                 .light = isOut ? std::max(0.0, 0.5 - after * 0.12) : full,
                 .turn = isOut ? -0.3 * std::max(0.0, 1 - after * 0.2) : std::sin(frame * 2) * 0.06 * full});
        if (!isOut && full > 0.2)
            for (int ray = 0; ray < 6; ++ray) { // rays of light that it draws in
                // The distance shrinks by 1.6 per frame and then starts again outside: ray 0 is at
                // 9.6 in frame 11, 8 in frame 12 and 20.8 in frame 13. Starting from 30 keeps the
                // argument of fmod positive, as no rays are drawn after frame 27.
                double angle = ray * TURN / 6 + frame * 0.15,
                       far = 8 + std::fmod(30 - frame + ray * 3, 9) * 1.6;
                d.ball({X + 1.5 + std::cos(angle) * far, Y - 1 + std::sin(angle) * far, 25}, {1.1, 1.1, 1},
                       {DANGER, 0.25, 0, true});
            }
    });
    sheet.animation("die", 11, 13, Once).draw([](Drawing& d, double t) {
        // The last frame stays empty, so that no remains are left standing.
        if (t >= 1) return;
        shifter(d, {.size = 1 - t * 0.6,
                    .open = t * 4,
                    .light = 1 - t,
                    .turn = t * 1.6,
                    .y = t * t * 16,
                    .awake = t < 0.5});
    });

    // The shot, painted as flying to the lower right. The game rotates it from there.
    Sheet& bolt = album.sheet("bolt", 28, 28);
    bolt.animation("flying", 4, 16).draw([](Drawing& d, double t) {
        // The tail lies up and to the left, against the direction of flight, and each ball is
        // smaller and further back than the one before.
        for (int i = 1; i <= 4; ++i)
            d.ball({18 - i * 3.4, 18 - i * 3.4 + std::sin(t * TURN + i), -double(i)},
                   {4 - i * 0.8, 4 - i * 0.8, 1}, {DANGER, 0.1 - i * 0.05, 0, true});
        d.ball({18, 18, 2}, {5.4, 5.4, 3}, {DANGER, 0.15, 0, true});
        d.ball({18.6, 18.6, 6}, {2.8 + std::sin(t * TURN) * 0.5, 2.8, 1}, {FIRE, 0.4, 0, true});
    });
    bolt.animation("hit", 11, 20, Once).draw([](Drawing& d, double t) {
        if (t < 0.4) d.ball({14, 14, 0}, {9 - t * 16, 9 - t * 16, 1}, {FIRE, 0.4, 0, true});
        for (int i = 0; i < 9; ++i) {
            // The size would turn negative after t = 0.71. The check below ends the sparks before
            // that: the last ones are drawn at t = 0.6, with size 0.45.
            double angle = i * TURN / 9, far = 4 + t * 12, size = 2.8 * (1 - t * 1.4);
            if (size > 0.4)
                d.ball({14 + std::cos(angle) * far, 14 + std::sin(angle) * far, 2}, {size, size, 1},
                       {DANGER, 0.2, 0, true});
        }
    });
});
} // namespace
