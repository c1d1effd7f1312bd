// The fourth Kolv is a slim tower between two coils, with a flat roof. On it lies a cap of two halves that
// opens like a beak; below it a seat rides up to a window. The pictures of the hull have the same size; the
// ground line crosses their middle at (96, 112).
#include "art/Album.h"
#include "content/kolv/HullArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int SIZE = 192, MIDDLE = 96, GROUND = 112;
constexpr double HALF_WIDTH = 66, ROOF_TOP = 90;
constexpr double HALF_BAY = 42, BAY_TOP = 48; // the opening through which the room inside is seen
constexpr double HALF_WINDOW = 17;
constexpr int WINDINGS = 9;

Vec3 at(double x, double y, double z = 0) { return {MIDDLE + x, GROUND + y, z}; }
void plate(Drawing& d, double left, double top, double right, double bottom, double z, Ink ink,
           Vec3 facing = {0, -0.2, 1}) {
    d.slab({at(left, top), at(right, top), at(right, bottom), at(left, bottom)}, z, 1.2, ink, facing);
}
// How far a piece has fallen at time `t` of the collapse. Higher pieces start later.
double fallen(double t, double high, double chance) {
    double since = std::max(0.0, t - 0.08 - chance * 0.2 - high / ROOF_TOP * 0.15);
    return std::min(since * since * 420, std::max(0.0, high - 4 - chance * 14));
}

// A coil: brass windings around a dark core, as wide as the wall is thick.
void coil(Drawing& d, double side, double t) {
    double core = (ROOF_TOP - 8) * (1 - std::min(0.8, std::max(0.0, t - 0.25) * 2));
    plate(d, side < 0 ? -HALF_WIDTH + 6 : HALF_BAY + 2, -core, side < 0 ? -HALF_BAY - 2 : HALF_WIDTH - 6, -4,
          0, {RUBBER, -0.14, 0.2}, {side * 0.4, 0, 1});
    for (int i = 0; i < WINDINGS; ++i) {
        double high = 12.5 + i * 9, drop = fallen(t, high, grain(i, int(side) + 2, 21)),
               out = drop * 0.35 * (0.3 + grain(i, int(side) + 2, 22)) * side,
               lean = drop * (grain(i, int(side) + 2, 23) - 0.5) * 0.3;
        d.capsule(at(side * 46 + out, -high + drop - lean, 6), at(side * 62 + out, -high + drop + lean, 6),
                  3.5, 3.5, {BRASS, i % 2 ? 0.02 : -0.06, 0.6});
    }
}

void front(Drawing& d, double t) {
    for (double side : {-1.0, 1.0}) {
        coil(d, side, t);
        for (int i = 0; i < 3; ++i) { // plates beside the window
            double near = HALF_WINDOW + i * 9.5, high = 62 + i * 4,
                   drop = fallen(t, high, grain(i, int(side) + 5, 24));
            double left = side < 0 ? -near - 9 : near, slide = side * drop * 0.15;
            plate(d, left + slide, -ROOF_TOP + 5 + drop, left + 9 + slide, -BAY_TOP - 1 + drop, 3,
                  {i % 2 ? PLATE : DOME, -0.04 + i * 0.02, 0.4}, {side * 0.15 * i, -0.1, 1});
        }
        if (t < 0.3) // the post that carries the lintel
            d.capsule(at(side * (HALF_BAY + 1), -2, 9), at(side * (HALF_BAY + 1), -ROOF_TOP + 5, 9), 2.2, 2.2,
                      {STEEL, 0, 0.5});
        plate(d, side < 0 ? -HALF_WIDTH - 8 : HALF_BAY, -7, side < 0 ? -HALF_BAY : HALF_WIDTH + 8, 3, 10,
              {STEEL, -0.08, 0.3}, {side * 0.3, -0.2, 1});
    }
    for (int i = 0; i < 6; ++i) { // plates of the roof
        double left = -HALF_WIDTH + i * HALF_WIDTH / 3, drop = fallen(t, ROOF_TOP, grain(i, 3, 25)),
               tilt = drop * (grain(i, 4, 25) - 0.5) * 0.3;
        d.slab({at(left, -ROOF_TOP + drop - tilt), at(left + HALF_WIDTH / 3, -ROOF_TOP + drop + tilt),
                at(left + HALF_WIDTH / 3, -ROOF_TOP + 6 + drop + tilt),
                at(left, -ROOF_TOP + 6 + drop - tilt)},
               12, 1.4, {i % 2 ? PLATE : STEEL, 0, 0.5}, {0, -0.5, 1});
    }
    double lintel = fallen(t, BAY_TOP, 0.5);
    d.capsule(at(-HALF_BAY, -BAY_TOP + lintel, 11), at(HALF_BAY, -BAY_TOP + lintel * 0.9, 11), 2.4, 2.4,
              {TRIM, 0.02, 0.4});
    if (t > 0) return;
    for (double side : {-1.0, 1.0}) {
        d.capsule(at(side * HALF_WINDOW, -BAY_TOP, 8), at(side * HALF_WINDOW, -ROOF_TOP + 6, 8), 1.6, 1.6,
                  {TRIM, 0.04, 0.4});
        d.capsule(at(side * 54, -ROOF_TOP, 9), at(side * 54, -ROOF_TOP - 5, 9), 2.6, 1.8,
                  {BONE, 0, 0.5}); // insulators
        d.ball(at(side * 54, -ROOF_TOP - 7, 10), {2.8, 2.8, 2.8}, {BRASS, 0.1, 0.7});
    }
}
void hull(Drawing& d) { front(d, 0); }

// The Kolv's hall: switches, lamps, and the rail on which the seat rides up.
void hall(Drawing& d) {
    plate(d, -HALF_BAY - 2, -ROOF_TOP + 4, HALF_BAY + 2, 2, -30, {WALL, -0.42}, {0, 0, 1});
    for (int row = 0; row < 4; ++row)
        for (int i = -4; i < 4; ++i)
            plate(d, i * 10.5 + 0.6, -row * 12 - 13, i * 10.5 + 9.8, -row * 12 - 2, -28,
                  {WALL, -0.36 + grain(row, i + 9, 26) * 0.05}, {0, 0, 1});
    for (double off : {-3.0, 3.0}) {
        d.capsule(at(-22 + off, -8, -20), at(-18 + off, -42, -20), 0.8, 0.8, {STEEL, -0.16, 0.4});
        d.capsule(at(-18 + off, -42, -20), at(off, -ROOF_TOP + 6, -20), 0.8, 0.8, {STEEL, -0.16, 0.4});
    }
    for (int i = 0; i < 3; ++i) {
        plate(d, 10 + i * 10, -42, 17 + i * 10, -31, -22, {STEEL, -0.24, 0.2});
        d.dot(MIDDLE + 13 + i * 10, GROUND - 39, i == 1 ? LAMP : ENERGY, 6);
        d.capsule(at(13.5 + i * 10, -33, -18), at(12.5 + i * 10 + i % 2 * 2, -36, -18), 0.7, 0.9,
                  {TRIM, 0, 0.4});
    }
    for (double side : {-1.0, 1.0})
        plate(d, side < 0 ? -HALF_BAY - 3 : 14, -4, side < 0 ? -14 : HALF_BAY + 3, 3, -6, {FLOOR, -0.16, 0.2},
              {0, -0.4, 1});
}

void seat(Drawing& d, double awake, double t) {
    for (double side : {-1.0, 1.0}) // coils on both sides of the back
        for (int winding = 0; winding < 4; ++winding) {
            double y = 10 + winding * 4;
            bool lit = awake * 4 > 3 - winding && std::cos(t * TURN + winding * 1.6) > -0.3;
            d.capsule({18 + side * 12 - 2, y, 2}, {18 + side * 12 + 2, y, 2}, 1.5, 1.5,
                      lit ? Ink{ENERGY, 0.1, 0, true} : Ink{BRASS, 0, 0.4});
        }
    d.capsule({18, 8, 0}, {18, 25, 0}, 6, 6.5, {CLOTH, -0.2});
    d.capsule({11, 29, 6}, {25, 29, 6}, 3, 3, {CLOTH, -0.12});
    d.capsule({7, 34, 4}, {29, 34, 4}, 2.4, 2.4, {STEEL, -0.06, 0.5});
    for (double side : {-1.0, 1.0}) d.ball({18 + side * 12, 6.4, 5}, {2.4, 2.4, 2}, {STEEL, 0.06, 0.6});
}

// The head of a seated player, seen from behind. It looks out above the back of the seat.
void guest(Drawing& d, Material colour) {
    d.ball({9, 9, 0}, {6.6, 6.8, 5}, {colour, 0.1, 0.3});
    d.capsule({4, 10, 5}, {14, 10, 5}, 1.2, 1.2, {STEEL, 0, 0.4});
    d.ball({9, 2.4, 4}, {1.6, 1.5, 1}, {LAMP, 0.15, 0, true});
}

// The left half of the pointed cap. It ends at the right edge of its picture, where it meets the other half,
// its mirror image. Higher levels have more ribs. The inner edge glows, which is visible only while the cap
// is open.
void cap(Drawing& d, int level, bool glows) {
    constexpr double FOOT = 44, HIGH = 42;
    auto edge = [&](double share) { // from the outer foot to the tip
        return Vec3{2 + 44 * share, FOOT - HIGH * std::pow(std::sin(share * TURN / 4), 0.8), 4};
    };
    int ribs = 4 + level;
    if (glows) {
        for (int i = 0; i < ribs; ++i)
            d.ball({46, 9 + i * 34.0 / ribs, 6}, {1.3, 1.6, 1}, {ENERGY, 0.25, 0, true});
        return;
    }
    for (int i = 0; i < ribs; ++i) {
        Vec3 from = edge(double(i) / ribs), to = edge((i + 1.0) / ribs);
        d.slab({from, to, {to.x, FOOT, 4}, {from.x, FOOT, 4}}, 4, 1,
               {i % 2 ? PLATE : STEEL, -0.42 + 0.24 * i / ribs, 0.5}, {-0.8 + 0.8 * i / ribs, -0.4, 1});
    }
    for (int i = 1; i <= level; ++i) {
        Vec3 knob = edge(double(i) / (level + 1));
        d.ball(knob + Vec3{0, 1, 4}, {1.8, 1.8, 2}, {BRASS, 0.06, 0.6});
    }
    d.capsule({46.5, FOOT - HIGH, 8}, {46.5, FOOT, 8}, 1, 1.4, {TRIM, 0.04, 0.5});
    d.capsule({3, FOOT, 8}, {44, FOOT, 8}, 2, 2, {STEEL, -0.02, 0.5});
}

const Recipe RECIPE([](Album& album) {
    paintHull(album, hull, hall, [](Drawing& d) { closeShutters(d, HALF_BAY, BAY_TOP, GROUND); });
    album.sheet("collapse", SIZE, SIZE).animation("collapse", 12, 12, Once).draw([](Drawing& d, double t) {
        front(d, std::max(t, 0.001));
        d.top = GROUND - ROOF_TOP + std::min(1.0, t * 1.4) * (ROOF_TOP - 5);
        hall(d);
    });
    album.picture("station/single", 36, 38, [](Drawing& d) { seat(d, 1, 0); });
    album.sheet("station", 36, 38)
        .animation("idle", 1)
        .draw([](Drawing& d, double) { seat(d, 0, 0); })
        .animation("on", 8, 12, Once)
        .draw([](Drawing& d, double t) { seat(d, t, t); })
        .animation("off", 6, 12, Once)
        .draw([](Drawing& d, double t) { seat(d, 1 - t, t); });
    Sheet& guests = album.sheet("guest", 18, 18);
    for (int i = 0; i < 4; ++i)
        guests.animation("color" + std::to_string(i), 1).draw([=](Drawing& d, double) {
            guest(d, PLAYER[i]);
        });
    for (int level = 0; level < 5; ++level) {
        album.picture("cap" + std::to_string(level), 48, 48, [=](Drawing& d) { cap(d, level, false); });
        album.picture("cap_glow" + std::to_string(level), 48, 48,
                      [=](Drawing& d) { d.outlined = false, cap(d, level, true); });
    }
});
} // namespace
