// A barrel on two short legs: its nose is a drill, and it has one round eye. It looks to the left.
#include "content/drop/Outline.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int PICTURE_SIZE = 28;
constexpr double TURN = 2 * std::numbers::pi;

struct Pose {
    double low = 0;             // how far the barrel hangs down
    double left = 0, right = 0; // how far its feet stand to the right of their usual places
    double lift = 0;            // how far the left foot is lifted; below 0: the right one
    bool legs = true;
    double eye = 1; // 0 is shut, 1 open, above 1 frightened
    double spin = 0, shake = 0;
    double zzz = -1; // how far the letters of its sleep have risen, 0 to 1; below 0: awake
    bool alarm = false;
    Vec3 at{14, 13.4, 0};
};
// One variant of the robot: the sheet it is painted into and what sets it apart from the others.
struct Hull {
    const char* name;
    Material body;
    bool cap = false;
};
// The names must match what `Drillbot::dress` loads: "frames" with a number from 1 to 4, or with
// "_christmas". The first entry also serves for the outline and the station.
constexpr Hull HULLS[] = {{"frames1", BRASS},
                          {"frames2", PIPE},
                          {"frames3", MOSS},
                          {"frames4", BLAST},
                          {"frames_christmas", BRASS, true}};

void letterZ(Drawing& d, int x, int y) { d.stamp(x, y, TEXT, {"7777", "..7.", ".7..", "7777"}); }

// Paints one frame from back to front: legs, barrel, drill, eye, then cap and signs. The barrel
// moves with `low`, but the soles are measured from `at`, so the feet stay on the ground while the
// body sinks between them.
void robot(Drawing& d, const Hull& hull, const Pose& pose) {
    double x = pose.at.x + pose.shake, y = pose.at.y + pose.low;
    if (pose.legs)
        for (auto [hip, foot, up] : {std::tuple{-2.2, pose.left, std::max(pose.lift, 0.0)},
                                     {3.2, pose.right, std::max(-pose.lift, 0.0)}}) {
            Vec3 sole{x + hip + foot, pose.at.y + 6.6 - up, 1};
            d.capsule({x + hip, y + 3, 0}, sole, 1.2, 1.1, {STEEL, -0.1, 0.4});
            d.capsule(sole + Vec3{-1.6, 0, 1}, sole + Vec3{1, 0, 1}, 1.1, 1.1, {STEEL, 0.08, 0.4});
        }
    d.capsule({x - 1.2, y, 3}, {x + 3.6, y, 3}, 5, 4.6, {hull.body, 0.04, 0.6});
    d.capsule({x + 2.2, y - 4, 7}, {x + 2.2, y + 4, 7}, 0.8, 0.8, {STEEL, 0.02, 0.5});
    // The drill: a cone whose thread runs along it.
    for (int ring = 0; ring < 6; ++ring) {
        // The rings shrink from 3.7 at the barrel to about 0.6 at the tip.
        double share = ring / 6.0, thick = 3.7 * (1 - share);
        // Neighbouring rings are half a thread apart, so at rest rings 0, 2 and 4 are bright. The
        // pattern repeats after each third of `spin`, so both a full spin and the third used in
        // "carried" end where they began.
        bool thread = std::fmod(share * 3 + pose.spin * 3, 1) < 0.4;
        d.ball({x - 6.6 - ring * 1.15, y + 0.5, 5}, {1.1, thick, 2}, {STEEL, thread ? 0.26 : -0.06, 0.6});
    }
    // At 0.2 or less, three dark dots stand for the shut eye. An open one grows with `eye` up to
    // 1.5 times its usual size.
    if (pose.eye > 0.2) {
        double size = 1.8 * std::min(pose.eye, 1.5);
        d.ball({x - 1.4, y - 1.2, 9}, {size + 0.5, size + 0.5, 1.6}, {LAMP, 0.3, 0, true});
        d.dot(int(x - 2.4), int(y - 1.4), EARTH, 0);
    } else
        for (int i = 0; i < 3; ++i) d.dot(int(x - 3) + i, int(y - 0.5), EARTH, 0);
    if (hull.cap) {
        d.capsule({x - 2, y - 5, 9}, {x + 3, y - 5, 9}, 1.1, 1.1, {BONE, 0.2, 0.1});
        d.capsule({x + 0.6, y - 6, 8}, {x + 5, y - 8.4, 8}, 2.3, 0.6, {DANGER, 0.06, 0.3});
        d.ball({x + 5.6, y - 8, 10}, {1.3, 1.3, 1}, {BONE, 0.24, 0});
    }
    if (pose.alarm) d.stamp(21, 3 + int(pose.shake > 0), LAMP, {"77", "77", "66", "66", "..", "77"});
    if (pose.zzz < 0) return;
    for (int letter = 0; letter < 2; ++letter) {
        // The letters are half a round apart. At 0.75 the first is at (22, 1) and the second, at
        // 0.25, at (18, 5). Each starts again at the bottom after a full round.
        double up = std::fmod(pose.zzz + letter * 0.5, 1);
        letterZ(d, 16 + int(up * 8), 7 - int(up * 8));
    }
}

void paintRobot(Album& album, const Hull& hull) {
    auto& sheet = album.sheet(hull.name, PICTURE_SIZE, PICTURE_SIZE);
    auto add = [&](const char* name, int count, double fps, Play play, std::function<Pose(double)> pose) {
        // `pose` is copied, as the parameter ends with this call. `hull` is held by reference, so
        // it has to outlive the painting, as the entries of `HULLS` do.
        sheet.animation(name, count, fps, play).draw([&hull, pose](Drawing& d, double t) {
            robot(d, hull, pose(t));
        });
    };
    auto wave = [](double t) { return std::sin(t * TURN); };
    add("idle", 8, 6, Loop,
        [=](double t) { return Pose{.low = 0.4 * wave(t), .eye = t > 0.85 ? 0.0 : 1.0}; });
    // The left foot is in the air while it swings forward, to the left, and the right foot pushes
    // back on the ground; in the second half they change roles. The barrel dips twice in a round,
    // once for each step.
    add("walk", 8, 12, Loop, [=](double t) {
        return Pose{.low = 0.5 * std::abs(wave(t)),
                    .left = -2 * wave(t),
                    .right = 2 * wave(t),
                    .lift = 2 * std::cos(t * TURN),
                    .spin = t};
    });
    add("drill", 6, 24, Loop, [=](double t) {
        return Pose{.low = 0.6, .left = 1.5, .right = 2, .eye = 0.7, .spin = t, .shake = 0.7 * wave(t * 2)};
    });
    add("knockback", 4, 12, Loop, [=](double t) {
        return Pose{.left = 2 * wave(t), .right = -2 * wave(t), .lift = 2 * std::cos(t * TURN), .eye = 1.4};
    });
    // Starts squashed, with the feet apart and the eye shut, and ends in the usual pose.
    add("land", 8, 12, Once, [](double t) {
        return Pose{
            .low = 2.6 * (1 - t), .left = -2 * (1 - t), .right = 2 * (1 - t), .eye = t < 0.6 ? 0.0 : 1.0};
    });
    // Ends in the pose that "sleep" holds and "getup" starts from: barrel 2.6 down, feet at -3 and
    // 1, eye shut. Change these numbers in all three, or the robot jumps between them.
    add("liedown", 8, 10, Once,
        [](double t) { return Pose{.low = 2.6 * t, .left = -3 * t, .right = 1 * t, .eye = 1 - t}; });
    add("sleep", 24, 8, Loop, [=](double t) {
        return Pose{.low = 2.6 + 0.4 * wave(t), .left = -3, .right = 1, .eye = 0, .zzz = t};
    });
    add("getup", 6, 12, Once, [](double t) {
        return Pose{.low = 2.6 * (1 - t), .left = -3 * (1 - t), .right = 1 - t, .eye = t * 1.3};
    });
    add("scared", 4, 16, Loop, [=](double t) {
        return Pose{.low = 3, .legs = false, .eye = 1.5, .shake = 0.6 * wave(t), .alarm = true};
    });
    // A lift of -1 keeps the right foot raised by 1 throughout.
    add("carried", 6, 10, Loop, [=](double t) {
        return Pose{.left = 1.2 * wave(t), .right = -1.2 * wave(t), .lift = -1, .spin = t / 3};
    });
}

// `open` raises the lid from 0 to 1. A `plant` below 0 means none, and the robot is at home; 0 is
// bare earth, 1 a small plant and 2 a tall one with fruit.
void station(Drawing& d, double open, int plant, double t) {
    d.slab({{5, 28}, {39, 28}, {42, 32}, {2, 32}}, 4, 1, {BRASS, -0.04, 0.4}, {0, -0.3, 1});
    for (double side : {-1.0, 1.0})
        d.capsule({22 + side * 16, 10, 0}, {22 + side * 16, 29, 0}, 2, 2, {STEEL, 0, 0.5});
    // Drawn before the lid and its bars, which lie in front of it.
    if (plant < 0 && open < 1) { // the robot waits behind the hangar's lid
        double breath = 0.4 * std::sin(t * TURN);
        robot(d, HULLS[0], {.low = breath, .eye = t < 0.85 ? 1.0 : 0.0, .at = {23, 21, 0}});
    }
    d.capsule({6, 9 - open * 3, 6}, {38, 9 - open * 3, 6}, 2.2, 2.2, {PLATE, 0.06, 0.6});
    // The bars shorten from 27 to 18.5 at half open, and they vanish once their end reaches 12,
    // when the lid is almost nine tenths open.
    for (double x : {11.0, 33.0})
        if (double end = 27 - open * 17; end > 12)
            d.capsule({x, 10, 14}, {x, end, 14}, 0.7, 0.7, {STEEL, 0.1, 0.5});
    if (plant < 0) return;
    d.ball({22, 28, 3}, {8, 2.6, 3}, {EARTH, 0.04, 0.1});
    if (plant < 1) return;
    // Stem and leaves are all derived from this height, so both sizes keep their shape.
    double high = plant == 1 ? 6 : 12;
    d.capsule({22, 27, 5}, {22, 27 - high, 5}, 1, 0.7, {LEAF, 0.04, 0.2});
    for (double side : {-1.0, 1.0})
        d.capsule({22, 25 - high * 0.3, 6}, {22 + side * (3 + high * 0.3), 23 - high * 0.5, 6}, 1.6, 0.5,
                  {LEAF, 0.16, 0.3});
    if (plant == 2) d.ball({22, 14, 8}, {3.4, 3.6, 3}, {FRUIT, 0.12, 0.8});
}

const Recipe RECIPE([](Album& album) {
    for (auto& hull : HULLS) paintRobot(album, hull);
    // The outline follows the resting pose alone, so one sheet serves all hulls.
    Sheet::Paint standing = [](Drawing& d, double) { robot(d, HULLS[0], {}); };
    auto& lines = album.sheet("outline", PICTURE_SIZE, PICTURE_SIZE);
    lines.animation("focus", 1).draw([=](Drawing& d, double t) { outline(d, standing, t, TAKE_IT); });
    lines.animation("carried", 1).draw([=](Drawing& d, double t) { outline(d, standing, t, TAKEN); });

    auto& hangar = album.sheet("station", 44, 32);
    hangar.animation("idle", 8, 6).draw([](Drawing& d, double t) { station(d, 0, -1, t); });
    hangar.animation("open", 6, 12, Once).draw([](Drawing& d, double t) { station(d, t, -1, 0); });
    // For t = 0, 1/3 and 2/3 this gives plants 0, 1 and 2. The added half guards against a product
    // just below a whole number.
    hangar.animation("plant", 3).draw([](Drawing& d, double t) { station(d, 1, int(t * 3 + 0.5), 0); });
    album.picture("arrow", 12, 12, [](Drawing& d) {
        d.slab({{1, 2}, {11, 6}, {1, 10}, {4, 6}}, 0, 1, {LAMP, 0.16, 0, true});
    });
});
} // namespace
