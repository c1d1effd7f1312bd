// The hornet: hook-shaped, with a sting that points forward from below. In a dash it is one long streak.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The middle of the 60 by 60 picture; hornet() and streak() turn everything around it.
constexpr double X = 30, Y = 30;

// Angles are in radians. y grows downward, so a positive turn lowers the head and a positive fall
// lowers the whole hornet.
struct Pose {
    double beat = 0; // phase of its wings
    double curl = 1; // 0: the tail hangs straight down, 1: the sting points forward
    double thrust = 0, turn = 0, fall = 0, size = 1;
    bool awake = true, armed = false;
};

void hornet(Drawing& d, const Pose& p) {
    double c = std::cos(p.turn) * p.size, s = std::sin(p.turn) * p.size;
    // Turns and scales a point of the body around its middle. It scales only positions, so radii
    // that shrink with the body are multiplied by p.size where they are used.
    auto at = [&](double x, double y, double z) {
        return Vec3{X + x * c - y * s, Y + p.fall + x * s + y * c, z};
    };
    for (double side : {-1.0, 1.0}) // two wings; the far one is behind the body
        d.slab({at(-3, -8, 0), at(-9, -19 - p.beat * 4 + side * 2, 0),
                at(-17, -15 - p.beat * 7 + side * 2, 0), at(-13, -8 - p.beat * 3, 0)},
               side * 8, 0.7, {BONE, side > 0 ? 0.05 : -0.2, 0.4}, {0, -0.6, 1});
    d.ball(at(-2, -7, 2), {5 * p.size, 4.6 * p.size, 5}, {HIDE, 0.06, 0.3}, p.turn);
    d.capsule(at(-3, -5, 0), at(-8, 0, 0), 1.3 * p.size, 1.2 * p.size, {HIDE, -0.1}); // the waist
    // Each ring bends the direction by 0.42 * curl. With curl 1 it goes from 1.7 to -0.82, so the
    // tail leads down, then forward and slightly up; with curl 0 it stays at 1.9, down and a
    // little back.
    double x = -8, y = 1, angle = 1.9 - 0.2 * p.curl;                                 // the hook-shaped tail
    for (int ring = 0; ring < 6; ++ring) {
        // Thickest at rings 1 and 2 (about 4.2), thinnest at ring 5 (about 2), next to the sting.
        double r = (4.6 - std::abs(ring - 1.5) * 0.75) * p.size;
        d.ball(at(x, y, 1), {r, r, r}, {ring % 2 ? SHELL : SLIME, ring % 2 ? 0.02 : 0.14, 0.5});
        angle -= 0.42 * p.curl;
        x += std::cos(angle) * 3.9, y += std::sin(angle) * 3.5;
    }
    // The loop leaves x and y one step past the last ring, and the sting starts from there. Full
    // thrust moves its tip 5 further forward.
    d.capsule(at(x - 1, y, 0), at(x + 4 + p.thrust * 5, y + 1, 0), 1.5 * p.size, 0.5, {BONE, 0.1, 0.6});
    if (p.armed) d.ball(at(x + 2, y, 9), {1.6, 1.6, 1}, {DANGER, 0.2, 0, true});
    d.ball(at(5, -10, 4), {4.6 * p.size, 4.2 * p.size, 4}, {SHELL, 0.06, 0.4}, p.turn);
    for (double jaw : {-1.0, 1.0})
        d.capsule(at(7, -8 + jaw, 5), at(11, -6 + jaw * 1.6, 5), 1.1 * p.size, 0.5, {HIDE, 0.1});
    if (p.awake) d.ball(at(6.6, -10.6, 9), {2.1 * p.size, 2.1 * p.size, 1}, {DANGER, 0, 0, true});
}

void streak(Drawing& d, double t) { // a streak to the lower right
    double c = std::cos(0.7), s = std::sin(0.7);
    auto at = [&](double x, double y, double z) { return Vec3{X + x * c - y * s, Y + x * s + y * c, z}; };
    for (int line = 0; line < 4; ++line) {
        // Each line slides back from 10 to 28 and starts again. One loop moves it by exactly 18, a
        // whole period, so the animation repeats without a jump.
        double far = 10 + std::fmod(t * 18 + line * 7, 18);
        d.capsule(at(-far, line * 3 - 5.0, -4), at(-far - 8, line * 3 - 5.0, -4), 0.7, 0.4,
                  {BONE, 0.1, 0, true});
    }
    for (double side : {-1.0, 1.0})
        d.slab({at(4, side * 2, 0), at(-8, side * 7, 0), at(-16, side * 5, 0), at(-6, side * 2, 0)}, -1, 0.6,
               {BONE, -0.1, 0.3});
    d.capsule(at(-16, 0, 1), at(12, 0, 3), 2, 4, {HIDE, 0.06, 0.4});
    d.ball(at(-7, 0, 3), {7, 3.4, 3}, {SLIME, 0.14, 0.5}, 0.7);
    d.capsule(at(12, 0, 2), at(22, 0, 2), 2, 0.5, {BONE, 0.1, 0.5});
    d.ball(at(10, -1, 8), {2.2, 2, 1}, {DANGER, 0.1, 0, true});
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("hornet", 60, 60);
    sheet.animation("fly", 6, 16).draw([](Drawing& d, double t) {
        // Two whole beats per loop, so the wings don't jump when it repeats.
        hornet(d, {.beat = std::cos(t * TURN * 2)});
    });
    sheet.animation("change_position_start", 5, 16, Once).draw([](Drawing& d, double t) {
        hornet(d, {.beat = std::cos(t * 20), .curl = 1 - t * 0.6, .turn = -0.5 * t});
    });
    sheet.animation("change_position_loop", 4, 16).draw(streak);
    sheet.animation("change_position_end", 5, 16, Once).draw([](Drawing& d, double t) {
        // Ends with curl 1 and turn 0, the pose of "fly".
        hornet(d, {.beat = std::cos(t * 20), .curl = 0.3 + 0.7 * t, .turn = 0.55 * (1 - t)});
    });
    // The hornet draws its sting back, and stabs forward in the frame `strikes`.
    auto stab = [](Drawing& d, int frame, int strikes) {
        // With strikes = 3, back is 1/3, 2/3 and 1 in frames 0 to 2, then 0; out is 1 in frame 3,
        // 0.45 in frame 4, then 0.
        double back = frame < strikes ? (frame + 1.0) / strikes : 0,
               out = std::max(0.0, 1 - std::abs(frame - strikes) * 0.55);
        // Without this the sting would already be 0.45 out in the frame before it strikes.
        if (frame < strikes) out = 0;
        hornet(d, {.beat = std::cos(frame * 2.6),
                   .curl = 1 + out * 0.1 - back * 0.25,
                   .thrust = out,
                   .turn = back * 0.35 - out * 0.3,
                   .armed = frame <= strikes});
    };
    sheet.animation("sting_quick", 7, 12, Once).draw([=](Drawing& d, double t) {
        // t runs from 0 to 1 over the 7 frames, so t * 6 is the frame number; adding 0.5 keeps
        // int() from cutting a value just below a whole number.
        stab(d, int(t * 6 + 0.5), 3);
    });
    sheet.animation("sting", 12, 12, Once).draw([=](Drawing& d, double t) { stab(d, int(t * 11 + 0.5), 6); });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        hornet(d, {.beat = -1, .curl = 0.3, .turn = 0.4 + shake * 0.2, .awake = t < 0.5});
    });
    sheet.animation("die", 9, 14, Once).draw([](Drawing& d, double t) {
        // The last frame stays empty, so no hornet is left when the animation stops.
        if (t < 1)
            hornet(d, {.beat = -1.2,
                       .curl = 1.2 - t,
                       .turn = t * 6,
                       .fall = t * t * 14,
                       .size = 1 - t * t * 0.8,
                       .awake = t < 0.2});
    });
});
} // namespace
