// The distant creatures above the clouds.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// The small creature, with two wings and a thin tail. It looks to the right.
void ray(Drawing& d, double t) {
    d.outlined = false;
    double beat = std::sin(t * TURN), after = std::sin((t - 0.12) * TURN);
    d.capsule({13, 10, 0}, {2, 10 + after * 1.6, 0}, 0.9, 0.5, {EARTH, -0.1});
    d.slab({{20, 9.6}, {15, 8.6}, {9, 10 - beat * 7}, {11, 10.6}, {16, 11}}, 0, 0.6, {EARTH, -0.22});
    d.ball({17, 10, 2}, {5, 2.2, 2}, {EARTH, 0.02});
    d.slab({{20, 10}, {15, 10}, {7, 10.6 - after * 6}, {10, 11.6}, {16, 12}}, 3, 0.6, {EARTH, 0.1});
}

// The large creature. It moves forward with one stroke of its fins and then glides, 25 pixels in all.
void whale(Drawing& d, double t) {
    d.outlined = false, d.dither = 0.3;
    double way = t - std::sin(t * TURN) / TURN * 0.8, x = 20 + way * 25, y = 30 + std::sin(t * TURN) * 1.5;
    auto spine = [&](double along) { // points from the nose backward
        return Vec3{x + 92 - along * 88, y + std::sin(t * TURN - along * 3) * along * along * 6, 0};
    };
    d.capsule(spine(0.45), spine(0.97), 9.5, 1.6, {EARTH, 0.02});
    d.ball(spine(0.3) + Vec3{0, 0, 1}, {28, 11.5, 9}, {EARTH, 0.04}, std::sin(t * TURN - 1) * 0.03);
    Vec3 tail = spine(1.02), up{-9, -6 - std::sin(t * TURN - 3) * 3, 0},
         down{-9, 5 - std::sin(t * TURN - 3) * 3, 0};
    d.capsule(tail, tail + up, 2.2, 0.8, {EARTH, 0.06}),
        d.capsule(tail, tail + down, 2.0, 0.8, {EARTH, -0.06});
    double stroke = std::sin(t * TURN + 0.6);
    Vec3 fin = spine(0.34) + Vec3{0, 6, 8};
    d.capsule(fin, fin + Vec3{-11 - stroke * 6, 11 - stroke * 3, 0}, 3, 1.1, {EARTH, 0.14});
    for (int fold = 0; fold < 4; ++fold) { // folds of its pale belly
        Vec3 from = spine(0.08 + fold * 0.015) + Vec3{0, 5.0 + fold * 1.2, 9};
        d.capsule(from, spine(0.42) + Vec3{0, 7.5 + fold, 9}, 0.5, 0.4, {EARTH, 0.34});
    }
    Vec3 eye = spine(0.13) + Vec3{0, 2, 0};
    d.dot(int(eye.x), int(eye.y), LAMP, 6);
}

const Recipe RECIPE([](Album& album) {
    album.sheet("ray", 26, 20).animation("glide", 10, 8).draw(ray);
    album.sheet("whale", 150, 60).animation("swim", 24, 8).draw(whale);
});
} // namespace
