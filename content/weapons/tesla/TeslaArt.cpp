// The tesla's pictures: the crystal, the aiming mark, and lightning. ring/RingArt.cpp paints the rings that
// turn around the crystal.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// Both the number of entries in CRYSTALS and the number of frames in the crystal sheets.
constexpr int LEVELS = 5;

// Crystals with points at both ends: a small one, a bigger one, twins, a cluster, and one with a glowing
// core.
struct Point {
    // Measured from the middle of the crystal: sideways offset, height of the tip, half the width
    // at the waist, and how far the tip leans sideways.
    double x, high, half, lean;
};
const std::vector<Point> CRYSTALS[LEVELS] = {
    {{0, 14, 5.4, 0}},
    {{0, 17, 7, 0}},
    {{-4.6, 14, 4.8, -1}, {4.4, 17, 5, 1}},
    {{-9.4, 10, 3, -2}, {9.4, 9, 3, 2}, {-4, 15, 4.6, -1}, {4, 17.5, 5, 1}},
    {{-9.6, 12, 3.2, -2.4},
     {9.6, 12, 3.2, 2.4},
     {-5, 15.5, 4.6, -1.4},
     {5, 15.5, 4.6, 1.4},
     {0, 18, 5.6, 0}}};

void crystal(Drawing& d, int level, bool glows) {
    constexpr double MIDDLE = 20;
    for (auto& [aside, high, half, lean] : CRYSTALS[level]) {
        double x = 14 + aside;
        // The foot is shorter than the tip and leans the other way. A height of 14 puts the tip at
        // y 6 and the foot at about 30, as y grows downward.
        Vec3 top{x + lean, MIDDLE - high, 4}, foot{x - lean * 0.6, MIDDLE + high * 0.72, 4};
        // Each crystal is two slabs, left and right, with different shades so that an edge shows
        // between them. Their inner corners reach past the centre line by 12% of the half width,
        // which lets them overlap there.
        for (double side : {-1.0, 1.0}) {
            Vec3 waist{x + side * half, MIDDLE - high * 0.1, 4};
            Ink ink = glows ? Ink{ENERGY, 0.25, 0, true} : Ink{ENERGY, side < 0 ? 0.12 : -0.14, 0.6};
            d.slab({top, waist, foot, {x - side * half * 0.12, MIDDLE, 4}}, 4, glows ? 0 : 0.9, ink,
                   {side * 0.7, -0.2, 1});
        }
    }
    // Only the last level gets the glowing core.
    if (level == LEVELS - 1) d.ball({14, MIDDLE - 1, 12}, {2, 5, 1}, {LAMP, 0.35, 0, true});
}

// A jagged bolt, which gets thinner toward its end.
void bolt(Drawing& d, Vec3 from, Vec3 to, int seed, double thick) {
    Vec3 way = to - from, side = Vec3{-way.y, way.x, 0}.unit(), last = from;
    for (int i = 1; i <= 6; ++i) {
        // Inner joints are pushed sideways, but the sixth isn't, so the bolt ends exactly at its
        // target.
        Vec3 next = from + way * (i / 6.0) + side * (i < 6 ? (grain(i, seed, 5) - 0.5) * 9 : 0);
        d.capsule(last, next, thick * (1.1 - i * 0.12), thick * (1 - i * 0.12), {ENERGY, 0.3, 0, true});
        last = next;
    }
}

// The aiming mark: four brackets around an open middle.
void brackets(Drawing& d, double middle, double far, double thick, Ink ink) {
    for (int i = 0; i < 4; ++i) {
        // Centres the brackets on the diagonals. Each spans 0.84 radians, about 48 degrees, which
        // leaves gaps of about 42 degrees at the axes.
        double turn = (i + 0.5) * TURN / 4;
        d.ring({middle, middle, 2}, {far, far}, thick, ink, turn - 0.42, turn + 0.42);
    }
}

const Recipe RECIPE([](Album& album) {
    // Both sheets use the same shapes and size, so the glowing crystal fits exactly over the plain
    // one.
    for (bool glows : {false, true})
        album.sheet(glows ? "crystal_glow" : "crystal", 28, 38)
            .animation("default", LEVELS)
            .draw([=](Drawing& d, double t) {
                d.outlined = !glows;
                // The half protects against rounding: t = 3/5 gives 3.5 and so level 3. From t =
                // 0.9 on, the index would run past the table.
                crystal(d, int(t * LEVELS + 0.5), glows);
            });
    album.sheet("coil", 26, 78).animation("default", 9).draw([](Drawing& d, double t) {
        d.outlined = false;
        // Frame 0 has no lit winding and frame 8 has eight. They lie 9 pixels apart from y 73.5 up
        // to 10.5.
        int lit = int(t * 9 + 0.5); // number of lit windings, from the lowest up
        for (int i = 0; i < lit; ++i)
            d.capsule({5, 73.5 - i * 9, 2}, {21, 73.5 - i * 9, 2}, 1.1, 1.1, {ENERGY, 0.22, 0, true});
    });
    // A plain area on which a shader draws.
    auto plain = [](Drawing& d) { d.fill([](int, int) { return pixel(ENERGY, 7); }); };
    album.picture("field", 24, 24, plain);
    album.picture("mark_field", 44, 44, plain);
    album.picture("spark", 3, 3, [](Drawing& d) { d.stamp(0, 0, ENERGY, {".6.", "676", ".6."}); });
    album.picture("mark", 33, 33, [](Drawing& d) {
        d.outlined = false;
        brackets(d, 16.5, 12, 0.45, {ENERGY, 0.25, 0, true});
        // Short ticks at 3 and 4 pixels from pixel 16, the middle of 33, on all four sides. The
        // centre itself stays free, unlike in the "ready" picture.
        for (int side : {-1, 1})
            for (int far : {3, 4})
                d.dot(16 + side * far, 16, ENERGY, 7), d.dot(16, 16 + side * far, ENERGY, 7);
    });
    album.picture("ready", 19, 19, [](Drawing& d) {
        d.outlined = false;
        brackets(d, 9.5, 6.5, 0.45, {LAMP, 0.35, 0, true});
        d.dot(9, 9, LAMP, 7);
    });
    album.picture("perfect", 32, 32, [](Drawing& d) {
        d.outlined = false;
        for (int i = 0; i < 8; ++i) {
            // The half step turns the rays by 22.5 degrees, so none lies on an axis. They start 8
            // pixels from the centre and end at 11 and 13 in turn.
            Vec3 way{std::cos((i + 0.5) * TURN / 8), std::sin((i + 0.5) * TURN / 8), 0};
            d.capsule(Vec3{16, 16, 2} + way * 8, Vec3{16, 16, 2} + way * (i % 2 ? 13 : 11), 1, 0.5,
                      {LAMP, 0.4, 0, true});
        }
    });
    album.picture("ring", 56, 56, [](Drawing& d) {
        d.outlined = false;
        d.ring({28, 28, 0}, {25, 25}, 0.9, {LAMP, 0.3, 0, true});
    });
    album.picture("quick_ring", 28, 28, [](Drawing& d) {
        d.outlined = false;
        d.ring({14, 14, 0}, {12, 12}, 0.6, {ENERGY, 0.3, 0, true});
    });
    album.picture("quick_spark", 34, 34, [](Drawing& d) {
        d.outlined = false;
        for (double side : {-1.0, 1.0}) d.ball({17 + side * 15, 17, 0}, {1.4, 1.4, 1}, {LAMP, 0.4, 0, true});
    });
    album.picture("forks", 72, 72, [](Drawing& d) {
        d.outlined = false;
        for (int i = 0; i < 7; ++i) {
            // One bolt per seventh of the circle, shifted within it. A grain of 0.5 for both
            // values turns bolt 0 by about 21 degrees and makes it 27 pixels long.
            double turn = (i + grain(i, 1, 6) * 0.8) * TURN / 7, far = 20 + grain(i, 2, 6) * 14;
            bolt(d, {36, 36, 0}, {36 + std::cos(turn) * far, 36 + std::sin(turn) * far, 0}, i, 1);
        }
    });
    album.picture("flash", 64, 64, [](Drawing& d) {
        d.fill([](int x, int y) {
            // 31.5 is the middle of pixels 0 to 63. The alpha value falls from about 230 there to
            // 115 at the rim, where the disc ends sharply.
            double far = std::hypot(x - 31.5, y - 31.5) / 31;
            return far < 1 ? pixel(ENERGY, far < 0.6 ? 7 : 6, int(230 * (1 - far * 0.5))) : Pixel{};
        });
    });
    album.picture("reach", 104, 104, [](Drawing& d) {
        d.outlined = false;
        d.ring({52, 52, 0}, {50, 50}, 0.9, {ENERGY, 0.3, 0, true});
    });
    album.picture("light", 96, 40, [](Drawing& d) {
        d.fill([](int x, int y) {
            // The ellipse is centred at y 30 in a picture 40 high, so its lower part is cut off.
            // Alpha fades to 0 at the rim, but is still about 77 at the bottom edge below the
            // centre.
            double far = std::hypot((x - 47.5) / 47, (y - 30) / 30.0);
            return far < 1 ? pixel(ENERGY, 6, int(110 * (1 - far))) : Pixel{};
        });
    });
});
} // namespace
