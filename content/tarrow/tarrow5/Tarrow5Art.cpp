// The small runner: round, with two long feet and a light on a stalk.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;

// Offsets from standing, in the units of the drawing. With all at 0 both feet are right below the
// body.
struct Pose {
    double near = 0, far = 0; // how far the near and the far foot are ahead of the body
    double lift = 0;          // how much farther than on the ground the feet are below the body
    double squash = 0;
};

// Body and feet move apart with `lift`: at 1.5 the body rises from 11 to 10.4 and the ground line
// sinks from 19 to 20.5. The far foot is at z = -2 and the near one at 4, with the body at 2
// between them.
void runner(Drawing& d, Material skin, const Pose& pose) {
    double y = 11 - pose.lift * 0.4;
    for (auto [foot, z] : {std::pair(pose.far, -2.0), {pose.near, 4.0}}) {
        double x = 12 + foot, ground = 19 + pose.lift;
        // The top of the leg follows only 0.3 of the foot's way, so the leg leans: a foot 4 ahead
        // has its hip 1.2 ahead.
        d.capsule({12 + foot * 0.3, y + 4, z}, {x, ground - 1, z}, 0.9, 0.8, {RUBBER, 0.1});
        d.capsule({x - 1, ground, z}, {x + 3.4, ground, z}, 1.3, 1, {BRASS, 0.08, 0.3});
    }
    // What the body gains in width it loses in height: a squash of 0.35 makes it 6.35 by 5.25.
    d.ball({12, y, 2}, {6 + pose.squash, 5.6 - pose.squash, 5}, {skin, 0.06, 0.3});
    d.ball({14.6, y - 0.4, 7}, {2.6, 2.8, 1}, {RUBBER, -0.3});
    // The eyes are dots at whole coordinates, so `y` is cut: 10.4 in the jump puts them at 10 and
    // 9.
    for (int eye : {14, 16}) d.dot(eye, int(y), LAMP, 7), d.dot(eye, int(y) - 1, LAMP, 7);
    d.capsule({9.5, y - 5, 0}, {8, y - 8, 0}, 0.7, 0.6, {STEEL, 0.1});
    d.ball({7.8, y - 8.6, 2}, {1.4, 1.4, 1}, {ENERGY, 0.2, 0, true});
}

const Recipe RECIPE([](Album& album) {
    for (int colour = 0; colour < 4; ++colour) {
        Material skin = PLAYER[colour];
        album.sheet("spriteframes-skin0-color" + std::to_string(colour), 24, 24)
            .animation("default", 8, 8)
            .draw([=](Drawing& d, double t) {
                runner(d, skin, {.near = 1, .far = -2, .squash = 0.35 * std::sin(t * TURN)});
            })
            .animation("run", 8, 18)
            .draw([=](Drawing& d, double t) {
                // The feet swing against each other, once per cycle. The squash runs at twice that
                // rate, so the body is widest whenever the feet pass each other and narrowest at
                // both ends of the stride.
                double swing = std::sin(t * TURN);
                runner(d, skin,
                       {.near = swing * 4, .far = -swing * 4, .squash = 0.3 * std::cos(t * 2 * TURN)});
            })
            .animation("jump", 2, 10)
            .draw([=](Drawing& d, double) {
                // The time is ignored, so the pose stays the same for the whole jump.
                runner(d, skin, {.near = -2.5, .far = -3.5, .lift = 1.5, .squash = -0.5});
            })
            .animation("fall", 4, 14)
            .draw([=](Drawing& d, double t) {
                // The near foot moves between 1 and 3 ahead and the far one between 1 and 3
                // behind, so they never cross.
                double paddles = std::sin(t * TURN);
                runner(d, skin, {.near = 2 + paddles, .far = -2 - paddles, .lift = -0.5, .squash = -0.3});
            });
    }
});
} // namespace
