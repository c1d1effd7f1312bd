// The stag: long legs, and antlers full of glowing pods, which it shoots. Where it stamps, a ridge of earth
// runs along the ground.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// GROUND is the height on which the hooves stand. The hip is placed 42 above it.
constexpr double X = 36, GROUND = 98;

// `walk` is the share of a step cycle, and `stride` is how far a hoof swings to each side, in
// pixels. `shake` moves the head and antlers sideways, and `sink` lowers the body.
struct Pose {
    double walk = 0, stride = 7;
    double rear = 0, shake = 0, sink = 0; // rear: 1 when it stands on its hind legs
    int pods = 5;                         // pods left in its antlers
    double glow = 0;
    bool awake = true;
};

void stag(Drawing& d, const Pose& p) {
    d.bottom = GROUND;
    // The body turns around the hip. As y points down, a negative turn raises the chest: at rear =
    // 1 a point 17 in front of the hip rises by about 9.
    double turn = -p.rear * 0.55, c = std::cos(turn), s = std::sin(turn), hipX = X - 9,
           hipY = GROUND - 42 + p.sink;
    auto at = [&](double x, double y, double z) {
        return Vec3{hipX + x * c - y * s, hipY + x * s + y * c, z};
    };
    auto leg = [&](double phase, bool front, double z, double shade) {
        // In the first half of the cycle the hoof is on the ground and slides back from +stride to
        // -stride. In the second half it is lifted by up to 6 and swings forward. With stride 0 it
        // stays down.
        double swing = std::cos((p.walk + phase) * TURN) * p.stride,
               lift = std::max(0.0, -std::sin((p.walk + phase) * TURN)) * (p.stride > 0 ? 6 : 0);
        Vec3 hip = at(front ? 17 : 0, 3, z),
             foot{hipX + (front ? 18 : -1) + swing, GROUND - 1.5 - lift + p.sink * 0.3, z};
        // Rearing blends the front hoof from its place on the ground to one tucked up below the
        // chest, which it reaches at rear = 1.
        if (front && p.rear > 0) foot = foot * (1 - p.rear) + (hip + Vec3{9, 20, 0}) * p.rear, foot.z = z;
        // Front knees bend forward and hind knees backward.
        Vec3 knee = (hip + foot) * 0.5 + Vec3{front ? 2.5 : -3.5, 0, 0};
        d.capsule(hip, knee, 2.6, 1.7, {HIDE, shade});
        d.capsule(knee, foot, 1.6, 1.3, {HIDE, shade});
        d.capsule(foot + Vec3{-0.5, 0, 0}, foot + Vec3{1.6, 0.4, 0}, 2, 1.6, {SHELL, shade + 0.1, 0.3});
    };
    // The far legs are half a cycle apart from the near ones drawn at the end. So each front leg
    // moves together with the hind leg of the other side.
    leg(0.5, true, -8, -0.18), leg(0, false, -8, -0.18);
    d.capsule(at(0, 0, 0), at(17, -2, 0), 6.8, 7.4, {HIDE, 0.02, 0.2});
    d.ball(at(7, -4.5, 3), {9, 4, 6}, {MOSS, -0.05}, turn);
    // The head is set from the neck without the turn of the body, so it stays upright when the
    // stag rears.
    Vec3 neck = at(19, -5, 4), head{neck.x + 6 + p.shake, neck.y - 12, 4};
    d.capsule(neck, head, 4, 2.8, {HIDE, 0.05, 0.2});
    d.capsule(head, head + Vec3{7.5, 3, 0}, 3.3, 2, {HIDE, 0.1, 0.2});
    if (p.awake) d.ball(head + Vec3{2.2, -0.5, 5}, {1.2, 1.2, 1}, {DANGER, -0.08, 0, true});
    // The antlers: two beams with five tips, and a pod on each tip.
    constexpr double TIPS[5][2] = {{-25, -13}, {-16, -20}, {-5, -22}, {5, -20}, {13, -13}};
    // The tips swing further than the head, which already contains one shake: with shake = 3 the
    // head moves by 3 and the tips by 7.5.
    auto tip = [&](int i) {
        return Vec3{head.x + TIPS[i][0] + 2 + p.shake * 1.5, head.y + TIPS[i][1], i % 2 ? 8.0 : 0.0};
    };
    Vec3 crown = head + Vec3{-1, -3, 4}, back = crown + Vec3{-9 + p.shake, -7, 0},
         fore = crown + Vec3{4 + p.shake, -9, 0};
    d.capsule(crown, back, 1.6, 1.3, {BONE, 0.05, 0.2}), d.capsule(crown, fore, 1.6, 1.3, {BONE, 0.05, 0.2});
    for (int i = 0; i < 5; ++i) {
        d.capsule(i < 3 ? back : fore, tip(i), 1.2, 0.7, {BONE, 0.05, 0.2});
        // Pods vanish from the rear tip forward: with 3 pods left, tips 2, 3 and 4 still have
        // theirs.
        if (i >= 5 - p.pods)
            d.ball(tip(i) + Vec3{0, 1, 4}, {2.7 + p.glow, 3.1 + p.glow, 2},
                   {SLIME, 0.22 + p.glow * 0.15, 0.5, true});
    }
    leg(0, true, 9, 0.04), leg(0.5, false, 9, 0.04);
    // Lifts the limit set at the start, so that it does not hold for later shapes.
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("stag", 76, 104);
    sheet.animation("walk", 12, 11).draw([](Drawing& d, double t) {
        // The body bobs twice in a cycle, once for each pair of legs.
        stag(d, {.walk = t, .shake = std::sin(t * TURN) * 0.8, .sink = std::cos(t * TURN * 2) * 0.8});
    });
    // A pod is shot in each even frame from 2 to 10.
    sheet.animation("shoot", 14, 9, Once).draw([](Drawing& d, double t) {
        // Adding 0.5 rounds, as t * 13 may fall just below a whole number. Frame 2 leaves 4 pods
        // and frame 10 leaves none. The last frame shows all 5 again, as "walk" does, so that the
        // change back does not jump.
        int frame = int(t * 13 + 0.5), left = std::clamp(5 - frame / 2, 0, 5);
        stag(d, {.walk = t,
                 .shake = frame < 12 ? (frame % 2 ? 3.0 : -3.0) : 0,
                 .pods = frame == 13 ? 5 : left,
                 .glow = frame < 2 ? 0.8 : 0.2});
    });
    // The stag rears up, and its hooves come down in frame 16.
    sheet.animation("ground", 26, 10).draw([](Drawing& d, double t) {
        // This animation loops, so t stays below 1 and is multiplied by all 26 frames. `up` rises
        // to 1 at frame 13, then falls to 0.67, 0.33 and, in frame 16, 0. The jolt of `shake` and
        // `sink` starts in that same frame.
        double frame = t * 26, up = frame < 13   ? std::sin(frame / 13 * TURN / 4)
                                    : frame < 16 ? 1 - (frame - 13) / 3
                                                 : 0;
        stag(d, {.stride = 0,
                 .rear = up,
                 .shake = frame >= 16 && frame < 18 ? 1.5 : 0,
                 .sink = frame >= 16 && frame < 19 ? 2.0 : 0,
                 .glow = up * 0.4});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        stag(d, {.walk = 0.1, .stride = 3, .rear = 0.12, .shake = std::sin(t * TURN) * 2, .awake = t < 0.5});
    });
    sheet.animation("die", 14, 11, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        // `sink` grows with the square of t, so the body drops faster and faster, and by the end
        // the hip is below GROUND.
        stag(d, {.walk = t * 0.4,
                 .stride = 4 + t * 12,
                 .shake = -t * 4,
                 .sink = t * t * 80,
                 .pods = int(5 * (1 - t)),
                 .awake = t < 0.2});
    });

    // The flying pod, which moves to the right with a tail of light.
    Sheet& pod = album.sheet("pod", 26, 16);
    pod.animation("flying", 4, 12).draw([](Drawing& d, double t) {
        for (int i = 1; i <= 4; ++i)
            d.ball({17 - i * 3.4, 8 + std::sin(t * TURN + i) * 0.8, -double(i)},
                   {2.9 - i * 0.6, 2.6 - i * 0.55, 1}, {SLIME, 0.12 - i * 0.04, 0, true});
        d.ball({18, 8, 2}, {4, 3.7, 3}, {SLIME, 0.22, 0.6});
        d.ball({19, 8, 6}, {1.7, 1.6, 1}, {DANGER, 0, 0, true});
    });
    pod.animation("hit", 5, 16, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        for (int i = 0; i < 6; ++i)
            d.ball({13 + std::cos(i * TURN / 6) * (2 + t * 6), 8 + std::sin(i * TURN / 6) * (2 + t * 4), 1},
                   {2.4 - t * 2, 2.4 - t * 2, 1}, {SLIME, 0.25, 0, true});
    });
    // A wave of earth that runs to the right, grass on its crest.
    Sheet& ridge = album.sheet("ridge", 40, 24);
    ridge.animation("flying", 6, 14).draw([](Drawing& d, double t) {
        d.bottom = 20;
        for (int i = 0; i < 6; ++i) {
            // The wave gets higher towards its front, from about 3 at the back to 12.5, and the
            // sine lets the crest ripple.
            double x = 6 + i * 5, high = 3 + i * 1.9 + std::sin((t + i * 0.3) * TURN) * 1.3;
            d.ball({x, 20, double(i)}, {4.4, high, 4}, {EARTH, 0.02 + i * 0.03});
            d.capsule({x, 20 - high, i + 3.0}, {x - 1.5, 17 - high, i + 3.0}, 0.7, 0.4, {LEAF, 0.05});
        }
        for (int clod = 0; clod < 3; ++clod) {
            // The clods are a third of a flight apart. fmod starts each one anew when it has
            // landed, so the loop has no visible seam.
            double fly = std::fmod(t + clod / 3.0, 1.0);
            d.ball({34 - fly * 9 + clod, 8 + fly * fly * 9 - clod, 9}, {1.6, 1.5, 1}, {ROCK, 0.1});
        }
        d.bottom = 1e9;
    });
    ridge.animation("hit", 6, 15, Once).draw([](Drawing& d, double t) {
        if (t >= 1) return;
        for (int clod = 0; clod < 8; ++clod)
            d.ball({30 - clod * t * 4 + t * 3, 18 - std::sin(t * 3 + clod * 0.2) * (6 + clod % 3 * 3), 1},
                   {3 - t * 2.4, 2.8 - t * 2.4, 2}, {clod % 2 ? EARTH : ROCK, 0.08});
    });
});
} // namespace
