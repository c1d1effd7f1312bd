// The pictures of the cobalt bomb: the orbs over the Kolv, the flashes where its beams hit, and the bursting
// ground.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// Six orbs circle inward and feed the one in the middle, which then pauses and shrinks to a point.
void gather(Drawing& d, double t) {
    // MIDDLE is in pixels, the others are shares of the animation's time.
    constexpr double MIDDLE = 64, GROWN_SHARE = 0.72, SHRINKING_SHARE = 0.9;
    // By t = 0.72 grown has climbed from 0 to 1. held stays 0 until t = 0.9 and reaches 1 at the
    // end.
    double grown = std::min(1.0, t / GROWN_SHARE),
           held = std::clamp((t - SHRINKING_SHARE) / (1 - SHRINKING_SHARE), 0.0, 1.0);
    // The core's radius starts at 3, is 6.75 at t = 0.36 (grown 0.5) and 18 once grown; then held
    // takes it down to 3.6. The last sine adds a flicker of half a pixel.
    double core = (3 + 15 * grown * grown) * (1 - 0.8 * held) + std::sin(t * 60) * 0.5;
    for (int ray = 0; ray < 14 && held <= 0; ++ray) { // rays of light fly to the middle
        // at falls from 1 to 0 five times during the animation, so the rays move inward, and grain
        // gives them different starts.
        double angle = ray * TURN / 14 + grain(ray, 1, 2) * 0.3,
               at = 1 - std::fmod(t * 5 + grain(ray, 2, 2), 1);
        double far = core + 2 + at * 40, tail = far + 4 + 10 * at;
        d.capsule({MIDDLE + std::cos(angle) * far, MIDDLE + std::sin(angle) * far, -6},
                  {MIDDLE + std::cos(angle) * tail, MIDDLE + std::sin(angle) * tail, -6}, 0.9, 0.4,
                  {COBALT, 0.22, 0, true});
    }
    // The orbs close in as the core grows. They vanish when reach falls to half the core's radius,
    // at about t = 0.66, just before the core is full-grown.
    double reach = 50 * (1 - grown * grown);
    for (int orb = 0; orb < 6 && reach > core * 0.5; ++orb) {
        double angle = orb * TURN / 6 + t * 9;
        // Flattening y and tying z to the same sine tilts the circle: orbs low in the picture pass
        // in front, high ones behind.
        Vec3 at{MIDDLE + std::cos(angle) * (reach + core * 0.6),
                MIDDLE + std::sin(angle) * (reach + core * 0.6) * 0.62, std::sin(angle) * 20};
        d.ball(at, {4.6, 4.6, 4}, {COBALT, 0.1, 0.7});
        d.ball({at.x - 1, at.y - 1, at.z + 5}, {1.7, 1.7, 1}, {TEXT, 0.3, 0, true});
    }
    d.ball({MIDDLE, MIDDLE, 0}, {core + 2.4, core + 2.4, core}, {COBALT, -0.1 + grown * 0.25, 0.6});
    d.ball({MIDDLE, MIDDLE, core + 2}, {core * 0.78, core * 0.78, 1}, {COBALT, 0.28, 0, true});
    d.ball({MIDDLE, MIDDLE, core + 4}, {core * (0.3 + 0.35 * grown), core * (0.3 + 0.35 * grown), 1},
           {TEXT, 0.3, 0, true});
    d.ring({MIDDLE, MIDDLE, core}, {core + 6 + std::sin(t * 40), core + 6 + std::sin(t * 40)}, 0.8,
           {COBALT, 0.26, 0, true});
}

const Recipe RECIPE([](Album& album) {
    album.picture("white", 4, 4, [](Drawing& d) { d.fill([](int, int) { return pixel(TEXT, 7); }); });
    album.sheet("orbs", 128, 128).animation("gather", 50, 20, Once).draw(gather);
    // The flash where a beam hits a monster. The beam comes from the left.
    album.sheet("cobalt_flash", 32, 32).animation("flash", 6, 20).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int i = 0; i < 6; ++i) {
            // Six sparks fan out about 60 degrees to either side; the minus before the cosine
            // below sends them left, back towards the beam. t * 6 + 0.5 rounds to the picture's
            // number, so the jitter changes with the picture.
            double angle = (i - 2.5) * 0.42 + (grain(i, int(t * 6 + 0.5), 5) - 0.5) * 0.5,
                   far = 7 + grain(int(t * 6 + 0.5), i, 6) * 7;
            d.capsule({16, 16, 0}, {16 - std::cos(angle) * far, 16 + std::sin(angle) * far, 0}, 1.3, 0.4,
                      {COBALT, 0.25, 0, true});
        }
        d.ball({16, 16, 2}, {4 + std::sin(t * TURN), 5, 2}, {TEXT, 0.3, 0, true});
    });
    album.sheet("cobalt_hit", 64, 64).animation("hit", 9, 22, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        d.outlined = false;
        // The square root makes the ring spring out and then slow down: its radius is 16 at t =
        // 0.25 and nears 28 at the end, where its thickness reaches 0.
        double reach = 4 + 24 * std::sqrt(t), thick = 4 * (1 - t);
        d.ring({32, 32, 0}, {reach, reach}, thick, {COBALT, 0.26 - t * 0.2, 0, true});
        for (int ray = 0; ray < 8; ++ray) {
            double angle = ray * TURN / 8 + grain(ray, 1, 9), from = reach * 0.4,
                   to = reach * (0.9 + grain(ray, 2, 9) * 0.35);
            d.capsule({32 + std::cos(angle) * from, 32 + std::sin(angle) * from, 1},
                      {32 + std::cos(angle) * to, 32 + std::sin(angle) * to, 1}, thick * 0.5, 0.3,
                      {TEXT, 0.3, 0, true});
        }
        if (t < 0.5) d.ball({32, 32, 3}, {12 * (1 - t * 2), 12 * (1 - t * 2), 2}, {TEXT, 0.3, 0, true});
    });
    // The middle of the picture is 64 pixels above the ground.
    album.sheet("ground_burst", 56, 128).animation("burst", 14, 18, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        // A quarter of a sine wave lifts the column to its full 112 pixels by t = 0.56. Without
        // min it would sink again after that; instead it only thins out.
        double high = 112 * std::sin(std::min(1.0, t * 1.8) * TURN / 4), wide = 8 * (1 - t);
        d.capsule({28, 127, 0}, {28, 127 - high, 0}, wide, wide * 0.3, {COBALT, 0.2 - t * 0.15, 0, true});
        d.capsule({28, 127, 2}, {28, 127 - high * 0.85, 2}, wide * 0.45, 0.4, {TEXT, 0.3, 0, true});
        for (int clod = 0; clod < 12; ++clod) {
            double side = (grain(clod, 1, 3) - 0.5) * 2, rise = 30 + grain(clod, 2, 3) * 70;
            double size = (2.4 + grain(clod, 3, 3) * 2) * (1 - t * 0.6);
            // A clod flies a parabola that peaks at t = 0.5 and lands at t = 1: with rise 60 it is
            // 45 pixels up at t = 0.25.
            d.ball({28 + side * 25 * t, 127 - rise * 4 * t * (1 - t), 5}, {size, size, size},
                   {EARTH, 0.1, 0.2});
        }
    });
});
} // namespace
