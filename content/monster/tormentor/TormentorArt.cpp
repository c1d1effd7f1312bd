// The tormentor: long and low, on six stumps, with a covered lamp for a head. In front of the hull it stands
// up like a post, and the lamp opens.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double X = 38, GROUND = 78;

// `rise` blends the whole body between two skeletons, lying and standing, and `fall` then drags
// down whichever results.
struct Pose {
    double walk = 0, stride = 5;
    double rise = 0;             // 1: it stands upright
    double light = 0, shake = 0; // brightness and trembling of the lamp
    double fall = 0;             // how far its joints have collapsed
    bool awake = true;
};

void tormentor(Drawing& d, const Pose& p) {
    constexpr int JOINTS = 6;
    // Eases the rise in and out, but keeps 0, 0.5 and 1 where they are.
    double r = p.rise * p.rise * (3 - 2 * p.rise);
    d.bottom = GROUND;
    Vec3 spine[JOINTS]; // from its tail to its head
    for (int i = 0; i < JOINTS; ++i) {
        // A wave along the back that travels with the walk and flattens out as the body stands up.
        double hump = std::sin((i / 5.0) * TURN / 2 + p.walk * TURN) * 1.3 * (1 - r);
        Vec3 low{X - 17 + i * 7.2, GROUND - 13 - hump - (i == 5 ? 3 : 0), 0};
        // The rear joints rise later than those near the head.
        double own = std::clamp(r * 1.9 - (5 - i) * 0.18, 0.0, 1.0);
        // The standing skeleton: the tail is at y = 70 and the head at 24. The trembling grows
        // with i, so the foot of the post keeps still.
        Vec3 high{X - 3 + std::sin(i * 1.1) * 2 + p.shake * i * 0.2, GROUND - 8 - i * 9.2, 0};
        // `own` is the joint's share of the rise. The head has finished when r is about 0.53,
        // while the tail only starts at about 0.47.
        spine[i] = low * (1 - own) + high * own;
        // Collapsing pulls the joints near the head backward, by 18 pixels at the head for a fall
        // of 1, so a post topples instead of sinking into itself.
        spine[i].x += p.fall * (i - 1) * -4.5;
        // Joints reach the ground at a fall of about 0.83. The min() stops them there, as `fall`
        // goes on to nearly 1.1.
        spine[i].y = spine[i].y + (GROUND - 5 - spine[i].y) * std::min(1.0, p.fall * 1.2);
    }
    auto leg = [&](int number, double z, double shade) {
        // Lying, the legs hang on joints 0, 1 and 3, spread along the body. Upright they move to
        // 0, 1 and 2, near the foot of the post.
        int root = std::min(number, 2) + (r < 0.5 ? number / 2 : 0);
        // Legs on the near side are half a turn ahead of those on the far side.
        double phase = (p.walk + number * 0.36 + (z > 0 ? 0.5 : 0)) * TURN;
        // A foot is lifted just while its cosine grows, which is when it swings forward; on its
        // way back it stays on the ground. Both movements fade as the body rises.
        double swing = std::cos(phase) * p.stride * (1 - r),
               lift = std::max(0.0, -std::sin(phase)) * 4 * (1 - r);
        double stand = (-13 + number * 13) * (1 - r * 0.25);
        Vec3 hip = spine[root] + Vec3{0, 3, z}, foot{X + stand + swing + 1, GROUND - 2 - lift, z};
        Vec3 knee = (hip + foot) * 0.5 + Vec3{(number - 1) * 3.0, -4, 0};
        d.capsule(hip, knee, 3.4, 2.8, {HIDE, shade}), d.capsule(knee, foot, 2.7, 2.2, {HIDE, shade});
        d.ball(foot, {3.3, 1.9, 3}, {SHELL, shade + 0.06, 0.2});
    };
    for (int number : {0, 1, 2}) leg(number, -8, -0.18);
    for (int i = 0; i + 1 < JOINTS; ++i) {
        // The trunk gets thinner as it stretches: at the tail from 6.6 lying to 4 upright.
        double thick = 6.6 - r * 2.6 - i * 0.2;
        d.capsule(spine[i], spine[i + 1], thick, thick - 0.4, {HIDE, 0.02, 0.2});
        Vec3 middle = (spine[i] + spine[i + 1]) * 0.5;
        d.ball(middle + Vec3{-r * 2.4, -3.4 * (1 - r), 5}, {4.6, 4.4 - r * 0.8, 5},
               {SHELL, 0.04 + (i % 2) * 0.07, 0.35});
    }
    // A hood over the lamp.
    Vec3 head = spine[JOINTS - 1] + Vec3{4, 1.5 - r * 1.5, 6};
    d.ball(head, {6.4, 5.4, 6}, {SHELL, 0.1, 0.4}, 0.25 * (1 - r));
    d.capsule(head + Vec3{-2, -5, 2}, head + Vec3{7.4, -3.6 - r * 2, 2}, 1.8, 1.2, {BONE, 0.04, 0.3});
    // The lamp grows from 1.6 to 4.2. Its colour changes above 0.9, which "transform_to_beam"
    // doesn't reach with its 0.85, so the change marks the beam.
    double glow = 1.6 + p.light * 2.6;
    if (p.awake)
        d.ball(head + Vec3{4.6, 0.6, 9}, {glow, glow, 1},
               {p.light > 0.9 ? FIRE : DANGER, p.light * 0.25, 0, true});
    for (int number : {0, 1, 2}) leg(number, 9, 0.04);
    // Lifts the limit set at the start, as fall() goes on to draw fragments into the same picture.
    d.bottom = 1e9;
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("tormentor", 80, 84);
    // The tormentor pushes itself forward only in some frames. The game moves it in the same ones: see
    // STRIDES in Tormentor.cpp.
    sheet.animation("walk", 12, 9).draw([](Drawing& d, double t) {
        // The phase of the walk in each frame. It hardly moves between frames 1 and 3 and between
        // 7 and 8, where STRIDES is 0; a change to one table needs the other changed too.
        constexpr double PACES[] = {0, 0.06, 0.07, 0.08, 0.2, 0.33, 0.45, 0.53, 0.55, 0.66, 0.8, 0.92};
        tormentor(d, {.walk = PACES[int(t * 12 + 0.5) % 12]});
    });
    sheet.animation("transform_to_beam", 32, 13, Once).draw([](Drawing& d, double t) {
        double creak = std::sin(t * 60) * 0.012; // trembling joints
        // Half of the rise goes in eight jerks and half evenly: t = 0.3 gives (0.125 + 0.15) *
        // 1.06 = 0.29 before the creak. The factor 1.06 makes sure that it ends fully upright in
        // spite of the creak, and the clamp cuts off the excess.
        tormentor(d, {.stride = 2 * (1 - t),
                      .rise = std::clamp((std::floor(t * 8) / 8 * 0.5 + t * 0.5) * 1.06 + creak, 0.0, 1.0),
                      .light = t * t * 0.85});
    });
    sheet.animation("beam", 6, 14).draw([](Drawing& d, double t) {
        tormentor(d, {.stride = 0,
                      .rise = 1,
                      .light = 0.95 + 0.1 * std::sin(t * TURN),
                      .shake = std::sin(t * TURN) * 0.6});
    });
    // Makes the drawing function for a death from a given posture. The inner function copies
    // `rise` and `light`, since it is used after this call has returned.
    auto fall = [](double rise, double light) {
        return [=](Drawing& d, double t) {
            if (t >= 1) return;
            // The lamp flickers in the first 0.3 of the animation, lit while int(t * 20) is odd,
            // and is gone from 0.35 on.
            tormentor(d, {.stride = 4,
                          .rise = rise,
                          .light = t < 0.3 && int(t * 20) % 2 ? light : 0,
                          .fall = t * t * 1.1,
                          .awake = t < 0.35});
            // Fragments start along the height of the body, 4 pixels apart if it was lying and 8
            // if upright, and fly off to both sides in turn. They grow until the middle and vanish
            // at the end; the min() keeps them from sinking into the ground.
            for (int i = 0; i < 8; ++i) {
                double up = GROUND - 8 - i * (4 + rise * 4), side = i % 2 ? 1 : -1;
                double size = 3.2 * std::sin(t * TURN / 2);
                d.ball({X + side * (4 + t * (12 + i)), std::min(GROUND - 1, up + t * t * 40), 20},
                       {size, size * 0.8, 1}, {i % 3 ? SHELL : SLIME, 0.1, 0.3}, t * 7 + i);
            }
        };
    };
    // Tormentor::animateDeath() picks among these three by phase. The rise of 0.7 stands for any
    // moment of standing up.
    sheet.animation("die_walk", 13, 12, Once).draw(fall(0, 0));
    sheet.animation("die_upright", 13, 12, Once).draw(fall(0.7, 0.4));
    sheet.animation("die_beam", 16, 12, Once).draw(fall(1, 1));

    // A piece of the beam, which is repeated along it and moves.
    album.picture("beam", 32, 9, [](Drawing& d) {
        d.fill([&](int x, int y) {
            // The waves have periods of 32 and 16 pixels, so the right edge of the piece fits its
            // left edge when it is repeated.
            double off = y - 4, knot = std::sin(x * TURN / 32) * 1.6 + std::sin(x * TURN / 16 + 1) * 0.8;
            double far = std::abs(off);
            if (far < 1) return pixel(FIRE, 7);
            // Two mirrored strands wind around the core. The tests run from the inside out, so the
            // core covers the strands and the strands cover the halo.
            if (std::abs(off - knot) < 1.1 || std::abs(off + knot) < 0.9) return pixel(DANGER, 7);
            if (far < 2.2) return pixel(DANGER, 5);
            return far < 3.6 ? pixel(DANGER, 3, int(150 - far * 25)) : Pixel{};
        });
    });
    album.sheet("flare", 24, 24).animation("default", 4, 18).draw([](Drawing& d, double t) {
        d.outlined = false;
        for (int ray = 0; ray < 7; ++ray) {
            // In one loop the rays turn by a seventh of a circle, so each ends at the angle where
            // the next one began.
            double angle = (ray + t) * TURN / 7, far = 7 + 3 * std::sin(ray * 2.3 + t * TURN);
            d.capsule({12, 12, 0}, {12 + std::cos(angle) * far, 12 + std::sin(angle) * far, 0}, 2.2, 0.4,
                      {DANGER, 0.15, 0, true});
        }
        d.ball({12, 12, 4}, {4.2, 4.2, 1}, {FIRE, 0.4, 0, true});
    });
});
} // namespace
