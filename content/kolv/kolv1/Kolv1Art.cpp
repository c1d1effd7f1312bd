// The first Kolv: a stout dome of riveted plates with one great round-topped window. All pictures of the Kolv
// itself have the same size, with the middle of its ground line at (96, 112).
#include "art/Album.h"
#include "content/kolv/HullArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
// The size and middle apply to each picture that goes through at(). The rocket has its own small
// sheet and its own coordinates.
constexpr int SIZE = 192, MIDDLE = 96, GROUND = 112;
// The dome spans x from 22 to 170 in the picture, and its top is at y = 112 - 94 = 18.
constexpr double HALF_WIDTH = 74, HEIGHT = 94;
// The arch adds HALF_BAY * 0.86 = 38.7 to BAY_TOP, so the window's highest point is about 69 above
// the ground.
constexpr double HALF_BAY = 45, BAY_TOP = 30; // the great window, up to the beginning of its arch
constexpr int RINGS = 6;

// Turns a place relative to the ground line's middle into picture coordinates. y points down, so
// things above the ground need a negative y: at(0, -30) is (96, 82).
Vec3 at(double x, double y, double z = 0) { return {MIDDLE + x, GROUND + y, z}; }

// Half the dome's width at a height above the ground; its shoulders are broader than a circle's.
double wide(double up) {
    // The clamp keeps the base of the outer power from going negative above the top, where the
    // width is simply 0. Halfway up, the share 0.5 gives about 67, while an ellipse would give 64.
    double share = std::clamp(up / HEIGHT, 0.0, 1.0);
    return HALF_WIDTH * std::pow(1 - std::pow(share, 2.3), 1 / 2.3);
}

// Takes a height above the ground, not a y. The test of x comes first, so the root never gets a
// negative number. At x = 0 the limit is 68.7, at x = 36 it is 30 + 27 * 0.86 = 53.2.
bool inBay(double x, double up) {
    return std::abs(x) < HALF_BAY && up < BAY_TOP + std::sqrt(HALF_BAY * HALF_BAY - x * x) * 0.86;
}

// How far a falling piece has moved and turned: it waits, then drops until it lies on the ground.
struct Fall {
    // Offsets in pixels, with y pointing down, and a turn in radians.
    double x = 0, y = 0, turn = 0;
};
Fall fall(double t, double x, double up, int seed) {
    // Higher pieces wait longer, by as much as 0.1 at the top, so the collapse runs upward from
    // the lower rings. At t = 0 the waiting time isn't over and nothing moves.
    double since = std::max(0.0, t - 0.08 - grain(seed, 1, 3) * 0.3 - up / HEIGHT * 0.1);
    // The drop grows with the square of the time: after 0.3 it is 46.8. The limit depends on the
    // seed and stops pieces at slightly different heights above the ground line.
    double drop = std::min(since * since * 520, up - 3 - grain(seed, 2, 3) * 7);
    // The share of the fall that is done. It scales the sideways way and the turn as well, so that
    // both stop when the piece lands. The lower bound of 1 prevents a division by zero.
    double way = std::min(1.0, drop / std::max(up, 1.0));
    return {(x * 0.22 + (grain(seed, 3, 3) - 0.5) * 22) * way, std::max(0.0, drop),
            (grain(seed, 4, 3) - 0.5) * 2.4 * way};
}

// Draws one piece after its fall. The corners are a copy, which is turned about its own middle and
// then moved, so the caller's shape stays as it is.
void plate(Drawing& d, std::vector<Vec3> corners, double z, Ink ink, Vec3 facing, const Fall& f) {
    Vec3 centre;
    for (Vec3 p : corners) centre = centre + p * (1.0 / double(corners.size()));
    double c = std::cos(f.turn), s = std::sin(f.turn);
    for (Vec3& p : corners) {
        Vec3 arm = p - centre;
        // With y pointing down, a positive turn is clockwise on the screen. The corners' own depth
        // is dropped, since slab gets z separately.
        p = {centre.x + f.x + arm.x * c - arm.y * s, centre.y + f.y + arm.x * s + arm.y * c, 0};
    }
    d.slab(corners, z, 1.7, ink, facing);
}

// Lays the dome's plates in rings from the bottom up and leaves the window open. With t = 0 the
// dome stands; a larger t moves the plates along their falls.
void armour(Drawing& d, double t) {
    for (int ring = 0; ring < RINGS; ++ring) {
        // A ring is 13.5 high plus 1 pixel that reaches under the next one. The first begins at
        // 12, above the skirt, and the last ends exactly at HEIGHT.
        double low = 12 + ring * (HEIGHT - 13) / RINGS, high = low + (HEIGHT - 13) / RINGS + 1;
        // At the full height the width would be 0 and the top plates would end in a point, so the
        // upper edge is measured 2 pixels lower there.
        double foot = wide(low), head = wide(std::min(high, HEIGHT - 2));
        int plates = 10 - ring;
        for (int i = 0; i < plates; ++i) {
            // Edges and middle of the plate as shares of the half width, from -1 to 1. In ring 0,
            // plate 0 runs from -1 to -0.8 and has its middle at -0.9.
            double u = i * 2.0 / plates - 1, v = (i + 1) * 2.0 / plates - 1, lean = (u + v) / 2;
            double x = lean * (foot + head) / 2, up = (low + high) / 2;
            // The test point is moved toward the window, so plates that just touch its edge are
            // left out too. In ring 0 the plate with lean 0.7 has its middle near x = 51; 51 * 0.9
            // = 46 is outside 45, so it stays.
            if (inBay(x * 0.9, up - 3)) continue;
            double worn = (grain(i, ring, 12) - 0.5) * 0.09;
            // Lower rings have a greater z and cover the foot of the ring above. A ring has at
            // most 10 plates, so ring * 16 + i gives no seed twice.
            plate(d, {at(u * head, -high), at(v * head, -high), at(v * foot, -low), at(u * foot, -low)},
                  6 - ring, {ring == 2 ? PLATE : DOME, -0.10 + worn, 0.3},
                  {lean * 1.2, -0.25 - ring * 0.12, 1}, fall(t, x, up, ring * 16 + i));
        }
    }
}

// The base of the dome, which remains after the collapse.
void skirt(Drawing& d, double t) {
    // Only the upper edges sink, by 3.25 at t = 1; the feet stay on the ground.
    double sink = std::max(0.0, t - 0.35) * 5;
    for (double side : {-1.0, 1.0}) {
        // The widths count outward from the middle and side mirrors them. top and low are y
        // values, so a negative one lies above the ground.
        auto box = [&](double inner, double outer, double top, double low, double foot, double z, Ink ink) {
            d.slab({at(side * inner, top + sink), at(side * outer, top + sink), at(side * foot, low),
                    at(side * inner, low)},
                   z, 2, ink, {side * 0.3, -0.2, 1});
        };
        box(HALF_BAY + 2, 76, -14, 2, 79, 8, {PLATE, -0.06, 0.2});
        // Two buttresses on either side that widen outward at the foot: the one at 50 reaches from
        // 44 to 56 at the top and to 59 at the ground.
        for (double foot : {50.0, 70.0}) box(foot - 6, foot + 6, -16, 3, foot + 9, 13, {STEEL, -0.08, 0.3});
        d.capsule(at(side * (HALF_BAY + 3), -15 + sink, 14), at(side * 77, -15 + sink, 14), 2.6, 2.6,
                  {TRIM, 0, 0.4});
    }
}

void frame(Drawing& d) {
    double top = -BAY_TOP;
    // With y pointing down, the angles from pi to a full turn are the upper half of the ring,
    // which is the arch.
    d.ring(at(0, top, 10), {HALF_BAY + 1, HALF_BAY * 0.86 + 1, 1}, 3, {TRIM, 0.04, 0.4}, std::numbers::pi,
           TURN);
    for (double side : {-1.0, 1.0}) {
        d.capsule(at(side * (HALF_BAY + 1), top, 10), at(side * (HALF_BAY + 1), -3, 10), 3, 3,
                  {TRIM, 0.02, 0.4});
        for (double angle : {0.25, 0.75, 1.25}) // bolts
            d.ball(at(side * std::cos(angle) * (HALF_BAY + 1), top - std::sin(angle) * (HALF_BAY * 0.86 + 1),
                      14),
                   {1.4, 1.4, 1}, {PLATE, 0.2, 0.5});
    }
}

void hull(Drawing& d) {
    // A broad arch behind the plates. It fills the gaps between the frame and the stepped edge
    // that armour leaves round the window.
    d.ring(at(0, -BAY_TOP, -24), {HALF_BAY + 8, HALF_BAY * 0.86 + 8, 1}, 9, {PLATE, -0.24, 0.2},
           std::numbers::pi, TURN);
    armour(d, 0);
    skirt(d, 0);
    frame(d);
    // The rail for weapons.
    for (double angle = 0.16; angle < std::numbers::pi - 0.17; angle += 0.03) {
        // Solves the dome's curve for the distance in direction a: 94 straight up, close to 75
        // near the ground. The loop's angles stay between 0 and pi, so the sine is positive and
        // the power is defined.
        auto rail = [](double a) {
            double c = std::cos(a), s = std::sin(a);
            double far =
                std::pow(std::pow(std::abs(c) / (HALF_WIDTH + 1), 2.3) + std::pow(s / HEIGHT, 2.3), -1 / 2.3);
            return at(c * far, -s * far, 9);
        };
        // The pieces are 0.04 long but begin 0.03 apart, so they overlap and the rail has no gaps.
        d.capsule(rail(angle), rail(angle + 0.04), 1.6, 1.6, {STEEL, 0.04, 0.5});
    }
    for (double side : {-1.0, 1.0})
        for (int i = 0; i < 2; ++i) { // portholes of the crew's cabins
            Vec3 eye = at(side * (60 - i * 3), -27 - i * 16, 12);
            d.ball(eye, {4.4, 4.4, 2}, {STEEL, -0.1, 0.4});
            d.ball(eye + Vec3{0, 0, 3}, {2.2, 2.2, 1}, {WINDOW, 0.2, 0, true});
        }
}

// The Kolv's hall behind the window. It is dim, so that Tarrows in it stand out.
void hall(Drawing& d) {
    // The outline goes up the left side, over the arch and down the right side. It is 2 pixels
    // larger than the window, so its edge is hidden behind the frame.
    std::vector<Vec3> shape{at(-HALF_BAY - 2, 2), at(-HALF_BAY - 2, -BAY_TOP)};
    for (double a = 0.1; a < std::numbers::pi; a += 0.1)
        shape.push_back(at(-std::cos(a) * (HALF_BAY + 2), -BAY_TOP - std::sin(a) * (HALF_BAY * 0.86 + 2)));
    shape.push_back(at(HALF_BAY + 2, -BAY_TOP));
    shape.push_back(at(HALF_BAY + 2, 2));
    d.slab(shape, -30, 0, {WALL, -0.42});
    // The comma makes both capsules one loop body. For i = 3 the rib goes from x = 42 at the
    // ground over 36 to 10.5 near the top.
    for (int i = -3; i <= 3; ++i) // ribs that meet overhead
        d.capsule(at(i * 14, 0, -30), at(i * 12, -BAY_TOP - 8, -30), 1.1, 0.9, {WALL, -0.26}),
            d.capsule(at(i * 12, -BAY_TOP - 8, -30), at(i * 3.5, -66, -30), 0.9, 0.7, {WALL, -0.26});
    for (double y : {-20.0, -46.0})
        d.capsule(at(-HALF_BAY, y, -28), at(HALF_BAY, y, -28), 1.4, 1.4, {WALL, -0.2});
    for (double side : {-1.0, 1.0}) {
        d.capsule(at(side * 37, -2, -26), at(side * 37, -40, -26), 1.8, 1.8, {PIPE, -0.2, 0.2});
        d.capsule(at(side * 37, -40, -26), at(side * 20, -56, -26), 1.8, 1.6, {PIPE, -0.2, 0.2});
        d.ball(at(side * 37, -30, -24), {2.8, 2, 2}, {TRIM, -0.2, 0.3});
    }
    d.capsule(at(0, -70, -22), at(0, -63, -22), 0.7, 0.7, {PIPE, -0.1}); // the lamp over the shaft
    d.slab({at(-4, -63), at(4, -63), at(7, -59), at(-7, -59)}, -18, 1.2, {TRIM, -0.05, 0.3}, {0, -0.5, 1});
    d.capsule(at(-4.5, -58.2, -16), at(4.5, -58.2, -16), 1, 1, {LAMP, 0.22, 0, true});
    // The floor has two halves with a gap from -14 to 14, where the shaft begins.
    for (double side : {-1.0, 1.0})
        d.slab({at(side * 14, -4), at(side * (HALF_BAY + 3), -4), at(side * (HALF_BAY + 3), 3),
                at(side * 14, 3)},
               -6, 1.4, {FLOOR, -0.16, 0.2}, {0, -0.4, 1});
}

// The shaft below the hall, with a round place for the relic's machine.
void shaft(Drawing& d) {
    d.slab({at(-15, -2), at(15, -2), at(15, 73), at(-15, 73)}, -30, 0, {WALL, -0.44});
    d.ball(at(0, 24, -46), {23, 21, 20}, {WALL, -0.6});
    // Rungs would cross the round place, so those at 15, 24 and 33 are left out; 6 and 42 are 18
    // away from its middle and stay.
    for (double y = 6; y < 70; y += 9)
        if (std::abs(y - 24) > 16) d.capsule(at(-13, y, -26), at(13, y, -26), 0.8, 0.8, {WALL, -0.3});
    // This arc is the left side and the next one the right side, which runs on past a full turn.
    // Top and bottom stay open for the shaft.
    d.ring(at(0, 24, -8), {23, 21, 1}, 2.6, {PLATE, -0.12, 0.3}, 2.2, 4.1);
    d.ring(at(0, 24, -8), {23, 21, 1}, 2.6, {PLATE, -0.12, 0.3}, 5.3, 7.2);
    for (double side : {-1.0, 1.0}) {
        d.capsule(at(side * 15, -1, -6), at(side * 15, 6, -6), 2, 2, {STEEL, -0.06, 0.3});
        d.capsule(at(side * 15, 43, -6), at(side * 15, 73, -6), 2, 2, {STEEL, -0.06, 0.3});
        d.ball(at(side * 15, 46, -2), {3, 2.4, 2}, {TRIM, 0, 0.4});
        d.ball(at(side * 14.6, 57, 0), {1.4, 1.8, 1}, {LAMP, 0.15, 0, true});
    }
}

// The cellar room on the left. The right one is its mirror image.
void cellar(Drawing& d) {
    d.slab({at(-62, 35), at(-15, 35), at(-15, 73), at(-62, 73)}, -30, 0, {WALL, -0.4});
    for (double x : {-50.0, -38.0, -26.0}) d.capsule(at(x, 36, -28), at(x, 72, -28), 1, 1, {WALL, -0.26});
    d.capsule(at(-60, 42, -26), at(-15, 42, -26), 1.5, 1.5, {PIPE, -0.18, 0.2});
    d.slab({at(-64, 33), at(-14, 33), at(-14, 37), at(-64, 37)}, -4, 1.4, {FLOOR, 0, 0.2}, {0, -0.5, 1});
    d.slab({at(-64, 70), at(-14, 70), at(-14, 74), at(-64, 74)}, -4, 1.4, {FLOOR, -0.06, 0.2}, {0, -0.5, 1});
    d.capsule(at(-62, 35, -2), at(-62, 72, -2), 2.2, 2.2, {STEEL, -0.08, 0.3});
    for (double x : {-50.0, -26.0}) {
        d.slab({at(x - 3, 37), at(x + 3, 37), at(x + 2, 39), at(x - 2, 39)}, 0, 0.6, {TRIM, 0});
        d.capsule(at(x - 1.4, 39.6, 1), at(x + 1.4, 39.6, 1), 0.7, 0.7, {LAMP, 0.2, 0, true});
    }
}

void shutters(Drawing& d) {
    for (double y = -68; y < 0; y += 6.5) {
        // The share of the arch's height that this strip has reached; below BAY_TOP it is 0 and
        // the strip has the full width. At y = -68 it is 38 / 39, which leaves a half width of
        // about 10.
        double over = std::max(0.0, -y - BAY_TOP) / 39,
               half = HALF_BAY * std::sqrt(std::max(0.0, 1 - over * over));
        if (half > 6)
            d.slab({at(-half, y), at(half, y), at(half, y + 6.5), at(-half, y + 6.5)}, 0, 1.2,
                   {PLATE, -0.2, 0.2}, {0, -0.3, 1});
    }
}

// A small decorative rocket beside the Kolv. It takes off after a win.
void rocket(Drawing& d, double y, double flame, double t) {
    // These are coordinates in the rocket's own picture, 32 wide, with y near the nose. flame is
    // the length of the fire, and 0 means none.
    double x = 16;
    if (flame > 0) {
        double flicker = std::sin(t * TURN) * 1.6;
        d.capsule({x, y + 33, -6}, {x, y + 33 + flame + flicker, -6}, 3.6, 0.6, {FIRE, -0.12, 0, true});
        d.capsule({x, y + 33, -2}, {x, y + 33 + flame * 0.55, -2}, 2.2, 0.5, {FIRE, 0.24, 0, true});
    }
    for (double side : {-1.0, 1.0})
        d.slab({{x + side * 3, y + 19},
                {x + side * 10, y + 30},
                {x + side * 10, y + 35},
                {x + side * 3, y + 30}},
               -2, 1.3, {DANGER, -0.08, 0.3}, {side * 0.5, -0.2, 1});
    d.capsule({x, y + 8, 0}, {x, y + 28, 0}, 4.2, 5, {PLATE, 0.1, 0.5});
    d.capsule({x, y + 1.5, 1}, {x, y + 8, 1}, 0.8, 4.2, {DANGER, 0, 0.5});
    d.slab({{x - 4, y + 31}, {x + 4, y + 31}, {x + 5, y + 34}, {x - 5, y + 34}}, 3, 0.8, {STEEL, -0.1, 0.4});
    d.ball({x, y + 15, 6}, {2.6, 2.6, 1}, {TRIM, 0.05, 0.4});
    d.ball({x, y + 15, 8}, {1.5, 1.5, 1}, {WINDOW, 0.2, 0, true});
}

const Recipe RECIPE([](Album& album) {
    paintHull(album, hull, hall, shutters);
    album.picture("shaft", SIZE, SIZE, shaft);
    album.picture("cellar", SIZE, SIZE, cellar);
    // The three animations must join without a jump. At t = 1 start has a flame of 5 near y = 14,
    // where launch begins; launch ends at y = 4 with a flame of 18, the fixed values of fly.
    album.sheet("rocket", 32, 64)
        .animation("start", 8, 10, Once)
        .draw([](Drawing& d, double t) { rocket(d, 14 + std::sin(t * 40) * t * 0.8, t * 5, t); })
        .animation("launch", 8, 12, Once)
        .draw([](Drawing& d, double t) { rocket(d, 14 - t * t * 10, 5 + t * 13, t * 3); })
        .animation("fly", 6, 16)
        .draw([](Drawing& d, double t) { rocket(d, 4, 18, t); });
    album.sheet("collapse", SIZE, SIZE).animation("collapse", 12, 12, Once).draw([](Drawing& d, double t) {
        armour(d, t);
        skirt(d, t);
        // The top edge moves from y = 38 to 100 between t = 0.2 and about 0.73. It is set after
        // armour and skirt, because only the hall and its frame shall shrink with it.
        d.top = GROUND - 74 + std::clamp((t - 0.2) * 1.9, 0.0, 1.0) * 62; // the hall collapses from above
        hall(d), frame(d);
    });
});
} // namespace
