// The flyer: one eye between two sails, and a throat that swells before it spits. In the distance it is only
// a speck.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// X and Y are the centre of the body in a picture of 44 by 40. "fly", "grow" and "shrink" share
// DISTANT_SIZE, so that the size doesn't jump between them.
constexpr double X = 22, Y = 19, DISTANT_SIZE = 0.42;

struct Pose {
    double size = 1, beat = 0;   // size: 1 near, less in the distance; beat: 1 is up, -1 down
    double throat = 0, gape = 0; // throat: 1 is full; gape: 1 is open
    // `turn` is in radians, and `fall` in pixels that `size` doesn't scale.
    double turn = 0, fall = 0;
    bool awake = true;
};

void body(Drawing& d, const Pose& p) {
    double c = std::cos(p.turn) * p.size, s = std::sin(p.turn) * p.size;
    // Turns, scales and shifts a point of the full-sized body; `c` and `s` already contain the
    // size. It handles positions only, so each radius below is multiplied by `k` separately.
    auto at = [&](double x, double y, double z) {
        return Vec3{X + x * c - y * s, Y + p.fall + x * s + y * c, z};
    };
    double k = p.size;
    for (double side : {1.0, -1.0}) { // two sails; the right one is behind
        // y points down, so a raised wing has a negative `tip`. Its share grows from the fixed
        // root to the outer corner, which bends the sail: the corner is at y = -11 for beat 1 and
        // at 3 for beat -1.
        double tip = -7 * p.beat, z = side > 0 ? -9 : -5, shade = side > 0 ? -0.14 : 0;
        std::vector<Vec3> sail{at(side * 3, -3, 0),
                               at(side * 9, -7 + tip * 0.6, 0),
                               at(side * 15.5, -4 + tip, 0),
                               at(side * 13, 1 + tip * 0.7, 0),
                               at(side * 9.5, 0.5 + tip * 0.4, 0),
                               at(side * 7.5, 4 + tip * 0.2, 0),
                               at(side * 3, 3, 0)};
        d.slab(sail, z, 0.8 * k, {SHELL, 0.1 + shade, 0.2}, {side * 0.3, -0.3 - p.beat * 0.4, 1});
        // The two bones follow the first three points of the sail and must be changed together
        // with them.
        d.capsule(at(side * 3, -3, z + 2), at(side * 9, -7 + tip * 0.6, z + 2), 1.5 * k, 1.1 * k,
                  {HIDE, shade});
        d.capsule(at(side * 9, -7 + tip * 0.6, z + 2), at(side * 15.5, -4 + tip, z + 2), 1.1 * k, 0.5 * k,
                  {HIDE, shade});
    }
    // The middle tail is the longest, and the ends sway against the beat.
    for (int tail = -1; tail <= 1; ++tail)
        d.capsule(at(tail * 2.2, 5, -3), at(tail * 3.4 - p.beat * 1.2, 12 - std::abs(tail) * 2, -3), 1.5 * k,
                  0.5 * k, {HIDE, -0.1});
    d.ball(at(0, 0, 0), {6.6 * k, 7.2 * k, 6 * k}, {HIDE, 0.05, 0.25}, p.turn);
    d.ball(at(0.8, 4, 3), {(3.8 + p.throat * 2.2) * k, (3 + p.throat * 2.4) * k, 4 * k},
           {SLIME, 0.02 + p.throat * 0.16, 0.5}, p.turn);
    if (p.gape > 0) d.ball(at(1.4, 4.5, 9), {2.8 * p.gape * k, 2.4 * p.gape * k, 1}, {RUBBER, -0.3});
    if (p.awake) {
        d.ball(at(1, -2.4, 6), {3.5 * k, 3.3 * k, 2}, {BONE, 0.1, 0.3});
        d.ball(at(1.8, -2.1, 9), {1.8 * k, 1.9 * k, 1}, {DANGER, -0.14, 0, true});
    } else {
        d.capsule(at(-1.6, -2, 7), at(3.4, -1.6, 7), 0.8 * k, 0.8 * k, {RUBBER, -0.2});
    }
}

// The flyer. It has a pale rim and its eye glows, so that it stands out against the night although it is
// small.
void flyer(Drawing& d, const Pose& p) {
    body(d, p);
    // A second drawing of the same pose and size serves as a mask, from which the rim is found.
    Drawing dark(d.width, d.height);
    body(dark, p);
    auto pixels = dark.develop();
    // Points beyond the edge count as empty, so the neighbours of border pixels can be asked for
    // without a check.
    auto covers = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < d.width && y < d.height && pixels[size_t(y * d.width + x)].alpha > 0;
    };
    d.fill([&](int x, int y) {
        if (covers(x, y)) return Pixel{};
        // Only the four direct neighbours count, so the rim is one pixel wide. Pixels above or to
        // the right of the body get shade 6, those below or to the left shade 4; where both apply,
        // 6 wins.
        bool isLit = covers(x, y + 1) || covers(x - 1, y), isRim = covers(x, y - 1) || covers(x + 1, y);
        return isLit ? pixel(BONE, 6) : isRim ? pixel(BONE, 4) : Pixel{};
    });
    if (!p.awake) return;
    double c = std::cos(p.turn) * p.size, s = std::sin(p.turn) * p.size;
    // This is the rotation of at() written out for the pupil at (1.8, -2.1), so the two must
    // agree. At size 0.42 without a turn it gives (23, 18), and the dots fill columns 22 to 23 and
    // rows 17 to 18. The eye keeps its four pixels at any size.
    int x = int(std::lround(X + 1.8 * c + 2.1 * s)), y = int(std::lround(Y + p.fall + 1.8 * s - 2.1 * c));
    for (int i : {0, 1})
        for (int j : {0, 1}) d.dot(x + i - 1, y + j - 1, DANGER, 6 + (i == j));
}

// The shot, painted as flying to the lower right. The game rotates it from there.
void spit(Drawing& d, double t) {
    // The drop widens as much as it flattens, by up to 0.5 pixels, and three smaller drops trail
    // to the upper left.
    double beat = std::sin(t * TURN) * 0.5;
    for (int i = 1; i <= 3; ++i)
        d.ball({10.5 - i * 2.6, 10.5 - i * 2.6 + std::sin(t * TURN + i) * 0.6, -double(i)},
               {3 - i * 0.7, 3 - i * 0.7, 2}, {SLIME, -0.08, 0.3});
    d.ball({11, 11, 2}, {3.8 + beat, 3.8 - beat, 3}, {SLIME, 0.12, 0.6});
    d.ball({11.6, 11.6, 6}, {1.5, 1.5, 1}, {DANGER, -0.1, 0, true});
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("flyer", 44, 40);
    sheet.animation("fly", 6, 14).draw([](Drawing& d, double t) {
        flyer(d, {.size = DISTANT_SIZE, .beat = std::cos(t * TURN)});
    });
    // Eases in and out: 0.42 at t = 0, 0.71 at 0.5 and 1 at the end. "shrink" runs it backwards.
    auto growth = [](double t) { return DISTANT_SIZE + (1 - DISTANT_SIZE) * t * t * (3 - 2 * t); };
    sheet.animation("grow", 7, 12, Once).draw([=](Drawing& d, double t) {
        flyer(d, {.size = growth(t), .beat = std::cos(t * TURN * 1.5)});
    });
    // The throat fills, and the shot is fired in frame 4.
    sheet.animation("shoot", 9, 11, Once).draw([](Drawing& d, double t) {
        // One entry for each of the nine frames, so a change to the frame count needs new tables.
        // In frame 4 the throat empties and the mouth opens widest, just as Flyer::frameShown
        // fires.
        constexpr double FILLED[9] = {0.1, 0.4, 0.8, 1.1, 0.1, 0, 0, 0, 0.05},
                         OPEN[9] = {0, 0, 0, 0.3, 1.2, 1, 0.6, 0, 0};
        // Adding 0.5 rounds to the nearest frame, as t * 8 may come out slightly below a whole
        // number.
        int i = int(t * 8 + 0.5);
        flyer(d, {.beat = i == 4 ? -1 : std::cos(t * TURN * 2),
                  .throat = FILLED[i],
                  .gape = OPEN[i],
                  .turn = i == 4  ? -0.2
                          : i < 4 ? 0.04 * i
                                  : 0});
    });
    sheet.animation("shrink", 7, 12, Once).draw([=](Drawing& d, double t) {
        // The beat ends at 1, which is where "fly" begins.
        flyer(d, {.size = growth(1 - t), .beat = -std::cos(t * TURN * 1.5)});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        flyer(d, {.beat = 0.7 + shake * 0.3, .gape = 1, .turn = shake * 0.16 - 0.1, .awake = t < 0.5});
    });
    sheet.animation("die", 9, 13, Once).draw([](Drawing& d, double t) {
        flyer(d, {.size = 1 - t * t * 0.85,
                  .beat = 1.2,
                  .gape = 0.8,
                  .turn = t * 4,
                  .fall = t * t * 14,
                  .awake = t < 0.15});
    });
    album.sheet("projectile", 18, 18)
        .animation("flying", 6, 14)
        .draw(spit)
        .animation("hit", 11, 20, Once)
        .draw([](Drawing& d, double t) {
            for (int i = 0; i < 7; ++i) {
                // Seven drops fly apart and shrink. They fall below the limit of 0.5 at about t =
                // 0.45, so the rest of the animation is empty.
                double angle = i * TURN / 7 + 0.3, far = 1.5 + t * 11, size = 2.6 * (1 - t * 1.8);
                if (size > 0.5)
                    d.ball({9 + std::cos(angle) * far, 9 + std::sin(angle) * far, 0}, {size, size, size},
                           {SLIME, 0.1, 0.5});
            }
        });
});
} // namespace
