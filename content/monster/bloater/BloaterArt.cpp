// A sagging sac: a head with one eye in front, a frayed tail behind, and a skin that opens over its eggs.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The sac's middle; the head and the tail are placed from here, in pictures of the same size.
constexpr double X = 44, Y = 30;

// Breathing in makes the sac wider and flatter: breath = 1.4 gives a half-width of 25.4 and a
// half-height of about 12.2. size also scales the distances from the middle, so the sac shrinks in
// place.
void sac(Drawing& d, double breath, double size) {
    d.ball({X, Y, 0}, {(24 + breath) * size, (13 - breath * 0.6) * size, 12}, {HIDE, 0.02, 0.35});
    d.ball({X + 1, Y + 5 * size, 4}, {(19 + breath) * size, (9.5 + breath * 0.5) * size, 10},
           {SLIME, 0.04, 0.6});
    // The outer folds hang less far down: 9, 11, 13, 11 and 9 pixels below the middle.
    for (int fold = -2; fold <= 2; ++fold) // hanging folds of skin
        d.capsule({X + fold * 8.5 * size, Y + 2 * size, 10},
                  {X + fold * 7 * size, Y + (13 - std::abs(fold) * 2) * size, 8}, 1.5 * size, 0.8 * size,
                  {HIDE, 0.1, 0.2});
}
// size shrinks the head around its own middle, which stays 24 pixels before the sac's.
void head(Drawing& d, double nod, double size, bool awake) {
    double x = X + 24, y = Y + nod;
    d.ball({x, y, 6}, {9.5 * size, 8.5 * size, 7}, {HIDE, 0.1, 0.35});
    d.capsule({x + 3, y + 5 * size, 9}, {x + 9 * size, y + 4 * size, 9}, 2 * size, 1 * size,
              {SLIME, 0.12, 0.5});
    for (double horn : {-3.0, 2.0})
        d.capsule({x + horn, y - 6 * size, 8}, {x + horn * 1.6, y - 11 * size, 8}, 1.4 * size, 0.5,
                  {SHELL, 0.1, 0.3});
    // A shut eye is a dark line in place of the ball and its glowing pupil.
    if (awake) {
        d.ball({x + 2.5, y - 1, 14}, {4.2 * size, 4 * size, 1}, {BONE, 0.08, 0.3});
        d.ball({x + 3.6, y - 0.8, 17}, {2 * size, 2.2 * size, 1}, {DANGER, 0, 0, true});
    } else
        d.capsule({x - 1, y, 15}, {x + 6, y + 0.5, 15}, 0.8, 0.8, {RUBBER, -0.2});
}

const Recipe RECIPE([](Album& album) {
    Sheet& body = album.sheet("bloater", 88, 60);
    // Same number of frames and speed as the head and the tail, so the three sheets keep the same
    // rhythm.
    body.animation("idle", 10, 9).draw([](Drawing& d, double t) { sac(d, std::sin(t * TURN) * 1.4, 1); });
    body.animation("shrivel", 14, 11, Once).draw([](Drawing& d, double t) {
        // The trembling dies down as the sac shrinks, and the last frame is empty.
        if (t < 1) sac(d, std::sin(t * 20) * (1 - t), 1 - t * 0.85);
    });
    body.animation("die", 10, 14, Once).draw([](Drawing& d, double t) {
        for (int shred = 0; shred < 9; ++shred) {
            double angle = shred * TURN / 9 + 0.2, far = 6 + t * 26, size = 6 * (1 - t * 1.1);
            // Shreds shrink by 1.1 * t, so this skips them before their size turns negative: at t
            // = 7/9 they are still 0.87, and the last two frames are empty.
            if (size > 0.5)
                d.ball({X + std::cos(angle) * far * 1.3, Y + std::sin(angle) * far * 0.9 + t * t * 10, 0},
                       {size * 1.3, size, 3}, {shred % 2 ? HIDE : SLIME, 0.08, 0.4}, angle + t * 4);
        }
    });
    Sheet& front = album.sheet("head", 88, 60);
    front.animation("idle", 10, 9).draw([](Drawing& d, double t) {
        head(d, std::sin(t * TURN) * 0.8, 1, true);
    });
    front.animation("shrivel", 14, 11, Once).draw([](Drawing& d, double t) {
        // The head sinks up to 10 pixels and shuts its eye after the fourth frame, as t is 3/13
        // there and 4/13 in the next.
        if (t < 1) head(d, t * 10, 1 - t * 0.8, t < 0.3);
    });
    album.sheet("tail", 88, 60).animation("idle", 10, 9).draw([](Drawing& d, double t) {
        // Three strings of four pieces, each starting where the last one ended. They droop by 0.5,
        // 2, 4.5 and 8 pixels. The sway grows with `part`, and subtracting it from the phase lets
        // the wave run toward the tip.
        for (int string = -1; string <= 1; ++string) {
            Vec3 from{X - 20, Y + 2 + string * 4.0, -3};
            for (int part = 1; part <= 4; ++part) {
                Vec3 to{X - 20 - part * 5.0,
                        Y + 2 + string * (4.0 + part) + part * part * 0.5 +
                            std::sin(t * TURN - part + string) * part * 0.7,
                        -3};
                d.capsule(from, to, 3.4 - part * 0.6, 2.8 - part * 0.6, {string ? HIDE : SLIME, -0.02, 0.3});
                from = to;
            }
        }
    });
    // The game picks these frames by the state of the back instead of playing them, so their
    // number must fit the 0 to 18 in raiseBack. At t = 0 the lips overlap in the middle; at t = 1
    // they leave a gap of 8.6 pixels.
    album.sheet("cover", 20, 20).animation("default", 19, 10, Once).draw([](Drawing& d, double t) {
        for (double side : {-1.0, 1.0}) // two lips that draw apart and down
            d.ball({10 + side * (2.2 + t * 4.5), 10 + t * 5, 0}, {4.8 - t * 2.4, 4.4 - t * 2, 3},
                   {HIDE, 0.08, 0.3}, side * t);
    });
    album.picture("cord", 8, 18,
                  [](Drawing& d) { d.capsule({4, 3, 0}, {4, 15, 0}, 1.1, 2.2, {SLIME, -0.06, 0.4}); });
});
} // namespace
