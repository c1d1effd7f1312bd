// The walker: a large mouth on two stilts, with one long arm that ends in a club. It looks to the right and
// stands two pixels above the lower edge.
#include "art/Album.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The ground line lies two pixels above the lower edge of the 44 pixel high picture. X is the
// column of the resting body.
constexpr double GROUND = 42, X = 26;

// The defaults describe a standing walker, so an animation names just what differs. As y grows
// downward, a positive y lowers the body and a negative armY raises the club.
struct Pose {
    double x = 0, y = 0;       // offset of the body from its resting position
    double lean = 0;           // radians, clockwise
    double feet[2][2] = {};    // for each foot: how far ahead, and how high
    double armX = 6, armY = 9; // position of the club, relative to the shoulder
    double jaw = 0;            // how many pixels it is open
    bool awake = true;
};

void walker(Drawing& d, const Pose& p) {
    double c = std::cos(p.lean), s = std::sin(p.lean);
    // Turns a point given relative to the body's centre by the lean and moves it into the picture.
    // Without lean or offset the centre lands at (26, 22).
    auto at = [&](double x, double y, double z) {
        return Vec3{X + p.x + x * c - y * s, GROUND - 20 + p.y + x * s + y * c, z};
    };
    for (int leg = 0; leg < 2; ++leg) { // the far leg first, and darker
        double z = leg ? 5 : -8, shade = leg ? 0.02 : -0.16;
        // The hip follows the body, but the foot is measured from the ground and ignores x, y and
        // lean. This keeps the feet planted while the body sways above them.
        Vec3 hip = at(-1, 4, z), foot{X - 1 + p.feet[leg][0], GROUND - 1.6 - p.feet[leg][1], z};
        // The knee is the middle of the leg, pushed 4.5 pixels back and 2 up. The leg stretches
        // with the distance to the foot rather than keeping its length.
        Vec3 knee = (hip + foot) * 0.5 + Vec3{-4.5, -2, 0};
        d.capsule(hip, knee, 2.5, 1.7, {HIDE, shade});
        d.capsule(knee, foot, 1.6, 1.2, {HIDE, shade});
        for (double toe : {-2.4, 3.8})
            d.capsule(foot, foot + Vec3{toe, 0.4, 1}, 1.4, 0.9, {SHELL, shade + 0.1, 0.3});
    }
    d.ball(at(0, 0, 0), {8.8, 7.8, 7}, {HIDE, 0.04, 0.25}, p.lean);
    // The lower half of the mouth drops and tilts with `jaw` while the upper ball stays: at 3.5
    // its centre moves from 5 to 8.5 below the body's centre.
    d.ball(at(2, 5 + p.jaw, 2), {7.2, 3.8, 6}, {HIDE, -0.06, 0.2}, p.lean + 0.1 + p.jaw * 0.06);
    d.capsule(at(1.5, 2.6 + p.jaw * 0.5, 8), at(9, 2.2 + p.jaw * 0.5, 6), 0.7 + p.jaw * 0.45,
              0.9 + p.jaw * 0.5, {RUBBER, -0.3});
    for (int tooth = 0; tooth < 3; ++tooth) {
        // The roots move down with the jaw, so the teeth stay on the lower lip.
        Vec3 root = at(2.4 + tooth * 2.7, 4.4 + p.jaw, 10);
        d.capsule(root, root + Vec3{0.3, -2.6, 0}, 0.95, 0.4, {BONE, 0.25});
    }
    for (int spine = 0; spine < 4; ++spine) {
        // The angles run from -2.75, which points backward and slightly up, to -1.49, almost
        // straight up, so the spines cover the back.
        double angle = -2.75 + spine * 0.42;
        d.capsule(at(std::cos(angle) * 7, std::sin(angle) * 6, 3),
                  at(std::cos(angle) * 12.5, std::sin(angle) * 11, 2), 1.8, 0.5, {SHELL, 0.16, 0.4});
    }
    if (p.awake) {
        d.ball(at(4.6, -2.4, 8), {2.6, 2.6, 1}, {RUBBER, -0.2});
        d.ball(at(5.2, -2.4, 10), {1.6, 1.6, 1}, {DANGER, -0.12, 0, true});
    } else {
        d.capsule(at(3, -2, 8), at(6.4, -2, 8), 0.6, 0.6, {RUBBER, -0.2});
    }
    // The club's offset isn't turned by the lean. A pose therefore sets the height of the club
    // directly, however far the body tips.
    Vec3 shoulder = at(-2, 1.5, 9), club = shoulder + Vec3{p.armX, p.armY, 2};
    Vec3 elbow = (shoulder + club) * 0.5 + Vec3{-2.4, 2.2, 0};
    d.capsule(shoulder, elbow, 2, 1.5, {HIDE, 0.08});
    d.capsule(elbow, club, 1.5, 1.6, {HIDE, 0.08});
    d.ball(club, {3.3, 3.1, 3}, {SHELL, 0.16, 0.4});
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("walker", 56, 44);
    sheet.animation("walk", 8, 10).draw([](Drawing& d, double t) {
        Pose p;
        for (int leg = 0; leg < 2; ++leg) {
            // The legs are half a cycle apart. A foot slides back on the ground while the sine is
            // positive and is lifted while it swings forward: at t = 0.25 the first foot is down
            // and the second 5.5 pixels up.
            double step = (t + leg * 0.5) * TURN;
            p.feet[leg][0] = std::cos(step) * 7, p.feet[leg][1] = std::max(0.0, -std::sin(step)) * 5.5;
        }
        // The body dips twice per cycle, lowest at t = 0 when the feet are furthest apart and
        // highest at t = 0.25 when they pass each other.
        p.y = std::abs(std::cos(t * TURN)) * 1.8 - 0.4, p.lean = 0.06 + std::sin(t * TURN * 2) * 0.05;
        p.armX = 5 + std::sin(t * TURN) * 4, p.armY = 8.5, p.jaw = 0.4 + std::sin(t * TURN * 2 + 1) * 0.5;
        walker(d, p);
    });
    // The club lands in frame 5.
    sheet.animation("attack", 9, 11).draw([](Drawing& d, double t) {
        // Columns: body x, lean, club x, club y, jaw. The club goes back and over the head before
        // it swings forward.
        constexpr std::array<std::array<double, 5>, 9> KEYS{{{0, 0, 5, 8, 0.5},
                                                             {-1, 0.12, -1, 7, 0.5},
                                                             {-3, -0.14, -8, 2, 1},
                                                             {-4, -0.24, -11, -5, 1.5},
                                                             {-2, -0.1, -6, -11, 2.5},
                                                             {5, 0.26, 19, 1, 3.5},
                                                             {5, 0.28, 18, 3, 2.5},
                                                             {3, 0.16, 13, 6, 1},
                                                             {1, 0.05, 8, 8, 0.5}}};
        // Adding a half rounds to the nearest key, so that a product just below 5 still gives key
        // 5. `t` has to stay below 17/18, or the index leaves the table.
        const auto& key = KEYS[size_t(t * 9 + 0.5)];
        walker(d, {.x = key[0],
                   .y = std::abs(key[1]) * 5,
                   .lean = key[1],
                   .feet = {{6, 0}, {-5, 0}},
                   .armX = key[2],
                   .armY = key[3],
                   .jaw = key[4]});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        double shake = std::sin(t * TURN);
        walker(d, {.x = -2 + shake,
                   .y = 1,
                   .lean = -0.3 + shake * 0.06,
                   .feet = {{5, 0}, {-5, 0}},
                   .armX = -5 - shake * 2,
                   .armY = 6,
                   .jaw = 3,
                   .awake = t < 0.5});
    });
    // The stilts give way, and the body sinks into the ground.
    sheet.animation("die", 9, 12, Once).draw([](Drawing& d, double t) {
        // The fall is complete at t = 0.53, just before the sinking begins at 0.55. At t = 0.8
        // `sink` is 8.5 pixels; the feet get it as a negative height and go down with the body.
        double drop = std::min(1.0, t * 1.9), sink = std::max(0.0, t - 0.55) * 34;
        d.bottom = GROUND;
        walker(d, {.x = -3 * drop,
                   .y = drop * drop * 13 + sink,
                   .lean = -0.3 - drop * 0.9,
                   .feet = {{12 * drop, -sink}, {-13 * drop, -sink}},
                   .armX = -6 - drop * 6,
                   .armY = 4 + drop * 3,
                   .jaw = 3.5,
                   .awake = t < 0.2});
    });
    // A walker that has run into a wall. Menus show it while something takes long.
    for (int frame = 0; frame < 4; ++frame)
        album.picture("monster1_stun" + std::to_string(frame), 56, 44, [frame](Drawing& d) {
            // The four frames give 0, 1, 0 and -1, so the sway repeats without a jump.
            double sway = std::sin(frame * TURN / 4);
            walker(d, {.x = sway,
                       .y = 2,
                       .lean = -0.12 + sway * 0.05,
                       .feet = {{5, 0}, {-5, 0}},
                       .armY = 11,
                       .jaw = 2,
                       .awake = false});
            for (int star = 0; star < 3; ++star) {
                // Over four frames a star moves a third of the circle, to where the next star
                // began, which closes the loop. On the lower half of the ellipse z is positive, so
                // the stars pass in front of the head there and behind it on the upper half.
                double angle = (star + frame / 4.0) * TURN / 3;
                d.ball({X + std::cos(angle) * 13, 8 + std::sin(angle) * 3, 20 * std::sin(angle)},
                       {1.7, 1.7, 1}, {SAND, 0.35, 0, true});
            }
        });
});
} // namespace
