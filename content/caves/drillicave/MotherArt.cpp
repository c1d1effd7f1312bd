// The mother of all robots, who fills her cave and mostly sleeps.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <algorithm>
#include <cmath>

namespace {
// What one frame of the mother looks like. The clips below turn a time into a Pose, and mother()
// draws it, so a new movement needs a new function of time and no new drawing.
struct Pose {
    double up = 0;     // 0: she lies, 1: she sits
    double eyes = 0;   // how far they are open
    double mouth = 0;  // how far it is open
    double breath = 0; // -1 to 1
};

void den(Drawing& d) {
    hangingRock(d, 101, 7);
    rubble(d, 102, 6);
    // The pieces start 5 pixels apart, and grain shifts their heights. Every third one is steel,
    // the others are brass.
    for (int i = 0; i < 14; ++i) // the bed of shavings that she lies on
        d.capsule({14 + i * 5.0, 69 - 2 * grain(i, 1, 6), -2}, {20 + i * 5.0, 70 - 4 * grain(i, 2, 6), -2},
                  1.6, 1.2, {i % 3 ? BRASS : STEEL, -0.12, 0.3});
}
void mother(Drawing& d, const Pose& pose) {
    // Sitting up raises her by as much as 7 pixels. The parts below take different shares of lift
    // and belly, so that she stretches instead of moving as one block.
    double lift = 7 * pose.up, belly = 1.2 * pose.breath;
    d.ball({46, 40 - lift * 0.4, -2}, {27, 18 + belly + lift * 0.6, 14}, {STEEL, -0.02, 0.4});
    for (int i = 0; i < 4; ++i) // plates on her back
        d.ring({46, 42 - lift * 0.4, 8}, {25.0 - i * 6, 19 + belly}, 0.8, {RUBBER, -0.04}, 3.5, 5.9);
    for (double x : {30.0, 62.0}) { // tracks
        d.capsule({x - 9, 56, 8}, {x + 9, 56, 8}, 4.6, 4.6, {RUBBER, 0.02, 0.2});
        // The wheels sit at x - 9, x - 3, x + 3 and x + 9, from one end of the track to the other.
        for (int k = 0; k < 4; ++k) d.ball({x - 9 + k * 6, 56, 13}, {1.9, 1.9, 1}, {STEEL, 0, 0.4});
    }
    // The drill, eyes and mouth are placed relative to the head and follow it: from y = 40 when
    // she lies to y = 33 when she sits, at rest.
    Vec3 head{20, 40 - lift - belly * 0.4, 10};
    d.ball(head, {13, 11, 10}, {BRASS, -0.04, 0.5});
    d.capsule(head + Vec3{-6, 4, 4}, head + Vec3{-16, 9, 4}, 5, 0.8, {STEEL, 0.06, 0.7}); // her drill
    for (int i = 0; i < 3; ++i)
        d.capsule(head + Vec3{-7.0 - i * 3, 1.0 + i * 2, 10}, head + Vec3{-5.5 - i * 3, 9.0 - i * 0.6, 10},
                  0.6, 0.6, {RUBBER, 0});
    for (double x : {-1.0, 7.0}) {
        Vec3 eye = head + Vec3{x, -3, 10};
        d.ball(eye, {3.2, 3.2, 1}, {RUBBER, -0.1});
        // An eye that is open by 0.1 or less is drawn as a closed lid, because the ball would be
        // almost flat.
        if (pose.eyes > 0.1)
            d.ball(eye + Vec3{-0.5, 0, 2}, {2.4, 2.4 * pose.eyes, 1}, {LAMP, 0.2, 0, true});
        else
            d.capsule(eye + Vec3{-2, 0.6, 2}, eye + Vec3{2, 0.6, 2}, 0.5, 0.5, {BRASS, 0.1});
    }
    if (pose.mouth > 0.05)
        d.ball(head + Vec3{4, 6, 12}, {4.5, 1 + 3.4 * pose.mouth, 1}, {FIRE, -0.05, 0, true});
    for (double x : {52.0, 58.0, 40.0}) // moss on her back
        d.ball({x, 23 - lift * 0.8 - belly, 12}, {4, 1.8, 2}, {MOSS, 0.05});
}

const Recipe RECIPE([](Album& album) {
    album.picture("den", 96, 72, den);
    // One full period while t goes from 0 to 1, so a looping clip closes without a jump.
    auto wave = [](double t) { return std::sin(t * 6.283); };
    auto& sheet = album.sheet("mother", 76, 62);
    // VovidededCave plays these clips by name and compares the names when they end, so a new name
    // has to be changed there too.
    auto clip = [&](const char* name, int frames, double fps, Play play, auto pose) {
        sheet.animation(name, frames, fps, play).draw([pose](Drawing& d, double t) { mother(d, pose(t)); });
    };
    clip("sleeping", 12, 5, Loop, [=](double t) { return Pose{.breath = wave(t)}; });
    clip("openeyes", 5, 10, Once, [](double t) { return Pose{.eyes = t}; });
    clip("closeeyes", 5, 10, Once, [](double t) { return Pose{.eyes = 1 - t}; });
    // The eyes are fully open at t = 0.5, when she is only half up.
    clip("wake", 8, 10, Once, [](double t) { return Pose{.up = t, .eyes = std::min(1.0, 2 * t)}; });
    clip("idle", 10, 7, Loop,
         [=](double t) { return Pose{.up = 1, .eyes = t > 0.9 ? 0.0 : 1.0, .breath = 0.5 * wave(t)}; });
    clip("liedown", 8, 10, Once, [](double t) { return Pose{.up = 1 - t, .eyes = 1 - t}; });
    // She chews; her eyes open wide in frames 13 and 30, when a child is born.
    clip("eat", 36, 12, Once, [](double t) {
        // A peak of 1 at each birth that falls to 0 within three frames: at t = 12 / 35 the first
        // term is 1 - 1 / 3, about 0.67.
        double born = std::max(1 - std::fabs(t * 35 - 13) / 3, 1 - std::fabs(t * 35 - 30) / 3);
        // She rises during the first eighth of the clip and sinks during the last: t = 0.05 gives
        // 0.4. It therefore starts and ends lying down.
        return Pose{.up = std::min(1.0, std::min(t, 1 - t) * 8),
                    .eyes = born > 0 ? 1.0 : 0.6,
                    .mouth = std::max(0.5 + 0.5 * std::sin(t * 44), born),
                    .breath = 2 * std::max(0.0, born)};
    });
});
} // namespace
