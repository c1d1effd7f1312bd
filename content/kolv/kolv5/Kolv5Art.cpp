// The fifth Kolv is a bunker: five steps of cast plates, each with room for a gun on either side. All its
// pictures have the same size; the ground line crosses its middle at (96, 112).
#include "art/Album.h"
#include "content/kolv/HullArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr int SIZE = 192, MIDDLE = 96, GROUND = 112;
constexpr double HALF_BAY = 44, BAY_TOP = 50; // the opening through which the room inside is seen
struct Step {
    double half, foot, top;
};
constexpr Step STEPS[] = {{84, 0, 26}, {68, 26, 46}, {52, 46, 64}, {36, 64, 80}, {20, 80, 94}};

Vec3 at(double x, double y, double z = 0) { return {MIDDLE + x, GROUND + y, z}; }

// The steps of the bunker, without the opening in front of the Kolv's hall. While `t` runs from 0 to 1,
// they sink into one another, the highest first.
void steps(Drawing& d, double t) {
    int number = 0;
    for (const Step& step : STEPS) {
        double since = std::max(0.0, t - 0.35 + number * 0.06),
               drop = std::min(since * since * 300, std::max(0.0, step.foot - 4 - number * 3.0)),
               tilt = (grain(number, 1, 21) - 0.5) * std::min(since, 0.5) * 24;
        for (int i = -6; i < 6; ++i) { // plates
            double u = i * step.half / 6, v = (i + 1) * step.half / 6, low = step.foot;
            if (std::max(std::abs(u), std::abs(v)) < HALF_BAY + 8)
                low = std::max(low, BAY_TOP + 1);
            else if (std::min(std::abs(u), std::abs(v)) < HALF_BAY && low < BAY_TOP)
                (u < 0 ? v : u) = u < 0 ? -HALF_BAY : HALF_BAY;
            if (low >= step.top) continue;
            double left = drop + tilt * u / step.half, right = drop + tilt * v / step.half;
            d.slab(
                {at(u, -step.top + left), at(v, -step.top + right), at(v, -low + right), at(u, -low + left)},
                2.0 + number, 1.4,
                {(i + number) % 3 == 0 ? DOME : PLATE, -0.1 + grain(i + 7, number, 22) * 0.09, 0.3},
                {(u + v) / step.half * 0.4, -0.15, 1});
        }
        double window = step.top < BAY_TOP ? HALF_BAY + 1 : 0;
        for (double side : {-1.0, 1.0})
            d.capsule(at(side * window, -step.top + drop, 9),
                      at(side * step.half, -step.top + drop + side * tilt, 9), 2, 2, {TRIM, 0.02, 0.4});
        ++number;
    }
}

void hull(Drawing& d) {
    steps(d, 0);
    for (double side : {-1.0, 1.0}) {
        d.slab({at(side * 47, -6), at(side * 83, -6), at(side * 88, 3), at(side * 47, 3)}, 12, 2,
               {STEEL, -0.08, 0.3}, {side * 0.3, -0.2, 1});
        d.capsule(at(side * (HALF_BAY + 1), -3, 12), at(side * (HALF_BAY + 1), -BAY_TOP, 12), 2.8, 2.8,
                  {STEEL, 0, 0.5});
        for (int i = 0; i < 3; ++i) { // warning stripes
            double x = side * (56 + i * 8);
            d.slab({at(x, -20), at(x + 4, -20), at(x, -11), at(x - 4, -11)}, 13, 0.5, {WARNING, -0.1, 0.2});
        }
        d.capsule(at(side * 50, -36, 12), at(side * 62, -36, 12), 1.7, 1.7,
                  {RUBBER, -0.15}); // a slit with a lamp behind it
        d.capsule(at(side * 54, -36, 14), at(side * 58, -36, 14), 0.9, 0.9, {LAMP, 0.2, 0, true});
    }
    d.capsule(at(-HALF_BAY, -BAY_TOP, 12), at(HALF_BAY, -BAY_TOP, 12), 2.8, 2.8, {STEEL, 0.02, 0.5});
    d.slab({at(-12, -73), at(12, -73), at(9, -67), at(-9, -67)}, 13, 1, {DANGER, -0.06, 0.3}, {0, -0.3, 1});
}

void hall(Drawing& d) {
    d.slab({at(-HALF_BAY - 2, 2), at(-HALF_BAY - 2, -BAY_TOP - 2), at(HALF_BAY + 2, -BAY_TOP - 2),
            at(HALF_BAY + 2, 2)},
           -30, 0, {WALL, -0.42});
    for (int i = -3; i <= 3; ++i) { // crates of ammunition, and the belts that feed the guns
        d.capsule(at(i * 13, -2, -28), at(i * 13, -BAY_TOP, -28), 1.2, 1.2, {WALL, -0.28});
        if (i % 2)
            for (double y = -46; y < -22; y += 3)
                d.capsule(at(i * 13 - 1.6, y, -24), at(i * 13 + 1.6, y, -24), 0.9, 0.9, {BRASS, -0.24, 0.3});
    }
    for (double side : {-1.0, 1.0}) {
        d.slab({at(side * 30, -14), at(side * 42, -14), at(side * 42, -4), at(side * 30, -4)}, -20, 1.2,
               {MOSS, -0.22, 0.2}, {0, -0.3, 1});
        d.slab({at(side * 14, -4), at(side * (HALF_BAY + 3), -4), at(side * (HALF_BAY + 3), 3),
                at(side * 14, 3)},
               -6, 1.4, {FLOOR, -0.16, 0.2}, {0, -0.4, 1});
    }
    d.capsule(at(-6, -45, -16), at(6, -45, -16), 1.1, 1.1, {LAMP, 0.2, 0, true});
}

const Recipe RECIPE([](Album& album) {
    paintHull(album, hull, hall, [](Drawing& d) { closeShutters(d, HALF_BAY, BAY_TOP, GROUND); });
    album.sheet("collapse", SIZE, SIZE).animation("collapse", 12, 12, Once).draw([](Drawing& d, double t) {
        steps(d, std::max(t, 0.001));
        d.top = GROUND - 56 + std::min(1.0, t * 1.4) * 52;
        hall(d);
    });
});
} // namespace
