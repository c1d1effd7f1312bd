// A round hatch in the rock. Behind its pane a drone sleeps under moss.
#include "art/Album.h"
#include "content/caves/CaveArt.h"
#include <cmath>

namespace {
// The middle of the door sheet, which is 48 pixels wide and high.
constexpr double MIDDLE = 24;

void hatch(Drawing& d) {
    hangingRock(d, 91, 7);
    rubble(d, 92, 6);
    d.ball({36, 34, -6}, {23, 23, 2}, {RUBBER, -0.2});
    d.ring({36, 34, 0}, {24, 24}, 3.2, {STEEL, 0, 0.4});
    // Ten bolts on the ring, each 0.6283 radians, a tenth of a full turn, after the last.
    for (int i = 0; i < 10; ++i) {
        double turn = i * 0.6283;
        d.ball({36 + std::cos(turn) * 24, 34 + std::sin(turn) * 24, 4}, {1.6, 1.6, 1}, {BRASS, 0.08, 0.5});
    }
    // The sine bends the row of moss and grain roughens it, so that it doesn't look like a
    // straight line.
    for (int i = 0; i < 12; ++i) // moss that has grown over it
        d.ball({15 + i * 3.6, 55 + 3.2 * std::sin(i * 0.5) + 2 * grain(i, 1, 3), 5}, {3, 2, 2},
               {MOSS, 0.05 * grain(i, 2, 3)});
    // The opening for the iron that the drone gets.
    d.capsule({57, 42, 3}, {62, 52, 3}, 2, 2.4, {PIPE, 0, 0.4});
    d.ring({61, 58, 4}, {6, 3}, 1.2, {BRASS, 0.05, 0.5});
}
void sleeper(Drawing& d, double t) {
    // Every part of the drone adds the same breath, so it rises and sinks as a whole by 0.6
    // pixels.
    double breath = std::sin(t * 6.283) * 0.6;
    d.ball({16, 16 + breath, 0}, {10, 8, 8}, {STEEL, 0.02, 0.5});
    d.ball({16, 12 + breath, 4}, {8.5, 4, 5}, {MOSS, 0.05, 0.1});
    for (double x : {12.0, 20.0})
        d.capsule({x - 2, 18 + breath, 9}, {x + 2, 18 + breath, 9}, 0.6, 0.6, {RUBBER, -0.1});
    for (double side : {-1.0, 1.0})
        d.capsule({16 + side * 9, 15 + breath, 0}, {16 + side * 13, 20 + breath, 0}, 1.2, 0.8,
                  {BRASS, 0, 0.4});
    // The letter rises while it shows: at t = 0.4 it is drawn at y = 4, at t = 0.7 at y = 2.
    if (t > 0.3 && t < 0.8) d.write(23, 2 + int(6 * (0.8 - t)), "Z", TEXT, 5);
}
// The hatch: six plates around a pane. It opens as they turn and draw back into the frame.
void leaves(Drawing& d, double inner, double turned) {
    // Turns an angle and a distance from the middle into a point.
    auto at = [](double turn, double r) {
        return Vec3{MIDDLE + std::cos(turn) * r, MIDDLE + std::sin(turn) * r, 0};
    };
    for (int i = 0; i < 6; ++i) {
        // Each plate covers a sixth of a full turn, 1.0472 radians, and starts where the one
        // before it ends. Adding turned moves all six together.
        double from = i * 1.0472 + turned, to = from + 1.0472;
        // The point at 22.5 lies further out than its neighbours at 21, which rounds the outer
        // edge. Odd and even plates differ in depth and shade, so the seams can be seen.
        d.slab({at(from, inner), at(from, 21), at((from + to) / 2, 22.5), at(to, 21), at(to, inner)},
               double(i % 2), 1, {STEEL, -0.02 + 0.04 * (i % 2), 0.4},
               {std::cos(from) * 0.3, std::sin(from) * 0.3 - 0.2, 1});
    }
}
void shut(Drawing& d, double) {
    leaves(d, 10, 0);
    d.ring({MIDDLE, MIDDLE, 4}, {10, 10}, 1.4, {BRASS, 0.04, 0.5});
    d.fill([](int x, int y) {
        // Adding 0.5 measures from the centre of a pixel. The radius of 9 stays inside the brass
        // ring at 10.
        bool isPane = std::hypot(x + 0.5 - MIDDLE, y + 0.5 - MIDDLE) < 9;
        // Diagonal stripes, two pixels out of nine, look like reflections. The low opacity leaves
        // the sleeper visible.
        return isPane ? pixel(GLASS, (x + y) % 9 < 2 ? 6 : 3, 60) : Pixel{};
    });
}

const Recipe RECIPE([](Album& album) {
    album.picture("hatch", 72, 72, hatch);
    album.sheet("sleeper", 32, 32).animation("idle", 12, 6).draw(sleeper);
    // At t = 0 the plates lie just as in shut, so the change of animation doesn't jump. At t = 1
    // the inner edge is at 20.5, almost at the outer one, and the hatch is open.
    album.sheet("door", 48, 48)
        .animation("default", 1)
        .draw(shut)
        .animation("opening", 10, 10, Once)
        .draw([](Drawing& d, double t) { leaves(d, 10 + 10.5 * t, 0.9 * t); });
});
} // namespace
