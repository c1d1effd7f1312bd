// The butterfly: two broad wings with an eye on each, and a tiny body.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double X = 33, Y = 25;

struct Pose {
    double beat = 0; // wings: 1 is up, -1 down
    double wide = 1; // width of the wings: narrow when seen from the side; below 0 it looks to the left
    // `full` swells the belly from 0 to 1, `turn` is in radians, `fall` moves the whole body down
    // in pixels, and `size` scales everything.
    double full = 0, turn = 0, fall = 0, size = 1;
    bool awake = true;
};

void butterfly(Drawing& d, const Pose& p) {
    double c = std::cos(p.turn) * p.size, s = std::sin(p.turn) * p.size;
    // Places a point given relative to the body. `wide` squeezes or mirrors x before the rotation,
    // so a turned butterfly still narrows along its own width. `fall` is added after the rotation
    // and is therefore straight down.
    auto at = [&](double x, double y, double z) {
        x *= p.wide;
        return Vec3{X + x * c - y * s, Y + p.fall + x * s + y * c, z};
    };
    // `at` moves only centres, so round parts need this factor for their width. It uses the
    // absolute value because `wide` may be negative, and stops at 0.25 so that the eyes don't
    // vanish when `wide` passes 0 in the middle of a turn.
    double thin = std::max(0.25, std::abs(p.wide)) * p.size;
    for (double side : {-1.0, 1.0}) {
        double lift = p.beat * 8, z = side * 3, shade = side > 0 ? -0.08 : 0.08;
        d.slab({at(side * 2, 1, 0), at(side * 7, -7 - lift * 0.5, 0), at(side * 17, -12 - lift, 0),
                at(side * 27, -9 - lift, 0), at(side * 26, -1 - lift * 0.8, 0),
                at(side * 15, 4 - lift * 0.4, 0)},
               z, 1.4, {SHELL, shade, 0.3}, {side * 0.4, -0.4 - p.beat * 0.3, 1});
        d.slab({at(side * 2, 0, 0), at(side * 14, 3 - lift * 0.4, 0), at(side * 18, 9 - lift * 0.2, 0),
                at(side * 10, 13, 0), at(side * 3, 7, 0)},
               z - 1, 1.2, {HIDE, shade, 0.3}, {side * 0.3, 0.2, 1});
        Vec3 eye = at(side * 18, -5 - lift * 0.85, z + 5);
        d.ball(eye, {4.4 * thin, 3.8 * p.size, 1}, {BONE, 0.05, 0.2});
        d.ball(eye + Vec3{0.6, 0.2, 3}, {2 * thin, 2.2 * p.size, 1}, {SLIME, -0.1, 0.3});
    }
    d.capsule(at(0, -4, 8), at(-1, 9, 8), 2.6 * p.size, 1.6 * p.size, {HIDE, 0.06, 0.3});
    d.ball(at(-0.5, 7, 9), {(2.4 + p.full * 1.8) * p.size, (2.6 + p.full * 1.6) * p.size, 2},
           {SLIME, 0.1 + p.full * 0.15, 0.6});
    d.ball(at(1.5, -5.5, 10), {3.2 * p.size, 3 * p.size, 2}, {HIDE, 0.12, 0.3});
    for (int feeler : {0, 1})
        d.capsule(at(2, -8, 9), at(6 + feeler * 3, -13 + feeler * 3, 9), 0.7, 0.5, {HIDE, 0.1});
    if (p.awake) d.ball(at(2.6, -5.6, 14), {1.6 * thin, 1.7 * p.size, 1}, {DANGER, 0, 0, true});
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("butterfly", 66, 52);
    sheet.animation("fly", 8, 12).draw([](Drawing& d, double t) {
        butterfly(d, {.beat = std::cos(t * TURN)});
    });
    // Bursts are fired in frames 4, 18 and 25.
    sheet.animation("shoot", 30, 15, Once).draw([](Drawing& d, double t) {
        // Over the 30 frames t runs from 0 to 1, so t * 29 is the number of the frame.
        double frame = t * 29, full = 0;
        for (double burst : {4, 18, 25})
            if (frame < burst + 0.5) {
                // The belly fills during the four frames before the next burst: in frame 16, two
                // before 18, it is 1 - 2 / 4 = 0.5. The half frame of tolerance above keeps it
                // full in the burst's own frame despite rounding. In frame 19 the next burst is
                // 25, which gives a negative number and so an empty belly.
                full = std::max(0.0, 1 - (burst - frame) / 4);
                break;
            }
        butterfly(d, {.beat = std::cos(t * TURN * 3), .full = full});
    });
    // `wide` goes from 1 through 0 to -1, so the last frame looks the other way, as the flipped
    // "fly" does when the next flight starts.
    sheet.animation("turn", 9, 12, Once).draw([](Drawing& d, double t) {
        butterfly(d, {.beat = 0.7 * std::cos(t * TURN),
                      .wide = std::cos(t * TURN / 2),
                      .turn = -0.2 * std::sin(t * TURN / 2)});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        butterfly(d, {.beat = 0.8 + shake * 0.3, .wide = 0.8, .turn = shake * 0.2, .awake = t < 0.5});
    });
    // In the last frame t is 1 and nothing is drawn, so no body stays behind when the animation
    // stops there.
    sheet.animation("die", 10, 13, Once).draw([](Drawing& d, double t) {
        if (t < 1)
            butterfly(d, {.beat = 1.3,
                          .wide = std::cos(t * 7) * 0.7,
                          .turn = t * 2,
                          .fall = t * t * 14,
                          .size = 1 - t * t * 0.8,
                          .awake = t < 0.2});
    });
    // Painted as flying to the lower right; the game rotates it from there.
    Sheet& drop = album.sheet("drop", 12, 12);
    drop.animation("flying", 4, 14).draw([](Drawing& d, double t) {
        d.capsule({2.5, 2.5, 0}, {7, 7, 0}, 0.6, 1.8, {SLIME, -0.02, 0.3});
        d.ball({7.4, 7.4, 2}, {2.4, 2.2 + std::sin(t * TURN) * 0.3, 2}, {SLIME, 0.16, 0.6});
        d.ball({7.9, 7.6, 5}, {0.9, 0.9, 1}, {DANGER, 0.1, 0, true});
    });
    drop.animation("hit", 8, 20, Once).draw([](Drawing& d, double t) {
        for (int i = 0; i < 5; ++i) {
            // The size reaches 0 at about t = 0.77 and would then be negative. The check below
            // ends the splash earlier: frame 4 still has a size of 0.44, frame 5 only 0.12.
            double angle = i * TURN / 5, far = 1 + t * 4.5, size = 1.7 * (1 - t * 1.3);
            if (size > 0.4)
                d.ball({6 + std::cos(angle) * far, 6 + std::sin(angle) * far, 0}, {size, size, 1},
                       {SLIME, 0.1, 0.4});
        }
    });
});
} // namespace
