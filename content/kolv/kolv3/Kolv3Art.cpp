// The third Kolv is a cistern: staves and hoops, water in every pipe, and a roof that opens for the turret.
// The pictures of the hull have the same size; the ground line crosses their middle at (96, 112).
#include "art/Album.h"
#include "content/kolv/HullArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int SIZE = 192, MIDDLE = 96, GROUND = 112;
// Height at which the staves end and the roof begins.
constexpr double WALL_TOP = 68;
constexpr double HALF_BAY = 44, BAY_TOP = 50; // the opening through which the room inside is seen
constexpr int STAVES = 14;

// Places are relative to the middle of the ground line, and y points down: a height of 50 is
// passed as -50.
Vec3 at(double x, double y, double z = 0) { return {MIDDLE + x, GROUND + y, z}; }

// Half the width of the barrel at a height above the ground.
double wide(double up) { return 66 + 10 * std::sin(std::clamp(up / WALL_TOP, 0.0, 1.0) * std::numbers::pi); }

// Builds the barrel from upright staves whose edges follow wide: 66 at the foot and the rim, 76 at
// half the height. At t = 0 they stand; later the side staves fold inward and those above the
// opening fall.
void staves(Drawing& d, double t) {
    for (int i = 0; i < STAVES; ++i) {
        double u = i * 2.0 / STAVES - 1, v = (i + 1) * 2.0 / STAVES - 1, lean = (u + v) / 2,
               side = lean < 0 ? -1 : 1;
        // 72 stands for the barrel's middling half width. The stave with lean 0.5 lies at 36 and
        // is over the opening; the one with 0.643 lies at 46 and reaches the ground. So 8 staves
        // begin at BAY_TOP and 3 on either side at 0.
        bool overBay = std::abs(lean) * 72 < HALF_BAY;
        double foot = overBay ? BAY_TOP : 0;
        std::vector<Vec3> corners;
        // Five points go up the left edge, and the next loop comes down the right edge. This order
        // gives a closed outline without crossing lines.
        for (int level = 0; level <= 4; ++level)
            corners.push_back(at(u * wide(std::lerp(foot, WALL_TOP, level / 4.0)),
                                 -std::lerp(foot, WALL_TOP, level / 4.0)));
        for (int level = 4; level >= 0; --level)
            corners.push_back(at(v * wide(std::lerp(foot, WALL_TOP, level / 4.0)),
                                 -std::lerp(foot, WALL_TOP, level / 4.0)));
        if (t > 0) { // the staves fold in over the hall, the outer ones last
            double since = std::max(0.0, t - 0.15 - std::abs(lean) * 0.3 - grain(i, 1, 5) * 0.12);
            // Side staves turn about their foot toward the middle and stop a little short of a
            // quarter turn, which would be 1.57. With y pointing down, a negative tilt brings the
            // top of a right stave to the left. Staves over the opening tumble either way.
            double tilt = overBay ? (grain(i, 2, 5) - 0.5) * since * 3
                                  : -side * std::min(since * since * 9, 1.46 - grain(i, 3, 5) * 0.12);
            // Only the staves over the opening fall, since the others already stand on the ground.
            // The limit keeps their foot at least 4 above it.
            double drop = overBay ? std::min(since * since * 420, BAY_TOP - 4 - grain(i, 4, 5) * 8) : 0;
            Vec3 hinge = at(lean * wide(foot), -foot);
            for (Vec3& p : corners) {
                Vec3 arm = p - hinge;
                // drop is added after the turn, so the stave rotates about its standing foot and
                // is then moved down as a whole.
                p = hinge + Vec3{arm.x * std::cos(tilt) - arm.y * std::sin(tilt),
                                 arm.x * std::sin(tilt) + arm.y * std::cos(tilt) + drop, 0};
            }
        }
        // Neighbours differ in depth by 0.8, so that one edge lies over the other.
        d.slab(corners, (i % 2) * 0.8, 1.8, {i % 4 == 1 ? DOME : PLATE, -0.08 + grain(i, 6, 5) * 0.08, 0.3},
               {lean * 1.3, -0.15, 1});
    }
}

// Draws a hoop, or a part of it, at a height above the ground. from and to are shares of the half
// width, from -1 to 1.
void hoop(Drawing& d, double up, double from, double to) {
    double half = wide(up) + 1;
    // The margin of 0.01 absorbs rounding in the repeated sum, which could otherwise add a piece
    // beyond the end. From -1 to -0.6 there are four pieces.
    for (double u = from; u < to - 0.01; u += 0.1) { // the hoop sags a little toward the viewer
        auto point = [&](double x) { return at(x * half, -up + 2.4 * (1 - x * x), 8); };
        d.capsule(point(u), point(u + 0.1), 2.4, 2.4, {BRASS, 0.02, 0.5});
    }
}

// Draws the whole roof moved down by drop, so the collapse can lower it in one piece.
void roof(Drawing& d, double drop) {
    double y = -WALL_TOP + drop;
    d.slab({at(-30, y - 17), at(30, y - 17), at(67, y + 2), at(-67, y + 2)}, 5, 2.4, {DOME, -0.08, 0.4},
           {0, -0.7, 1});
    for (double u : {-0.6, -0.2, 0.2, 0.6})
        d.capsule(at(u * 30, y - 16, 6), at(u * 66, y + 1, 6), 1, 1, {DOME, -0.2});
    d.capsule(at(-67, y + 2, 8), at(67, y + 2, 8), 3, 3, {BRASS, 0.04, 0.5});
    d.capsule(at(-25, y - 18, 8), at(25, y - 18, 8), 3.4, 3.4, {STEEL, 0, 0.5}); // the opening for the turret
}

void hull(Drawing& d) {
    staves(d, 0);
    roof(d, 0);
    hoop(d, 58, -1, 1);
    // These heights are beside the opening, so the hoops are drawn only at the sides. At 34 the
    // half width is 77, and the inner end is at 0.6 * 77 = 46, just outside the opening. The hoop
    // at 58 passes above it and is whole.
    for (double up : {8.0, 34.0}) hoop(d, up, -1, -0.6), hoop(d, up, 0.6, 1);
    for (double side : {-1.0, 1.0}) {
        d.slab({at(side * 47, -7), at(side * 73, -7), at(side * 79, 3), at(side * 47, 3)}, 12, 2,
               {STEEL, -0.08, 0.3}, {side * 0.3, -0.2, 1});
        // The gauge that shows how full the cistern is.
        d.capsule(at(side * 60, -15, 10), at(side * 61, -50, 10), 4, 4, {BRASS, -0.06, 0.4});
        d.capsule(at(side * 60, -16, 14), at(side * 61, -49, 14), 2.5, 2.5, {RUBBER, -0.2});
        d.capsule(at(side * 60, -16, 16), at(side * 60.7, side < 0 ? -40 : -36, 16), 2.2, 2.2,
                  {WATER, 0.02, 0, true});
        d.capsule(at(side * (HALF_BAY + 1), -4, 12), at(side * (HALF_BAY + 1), -BAY_TOP + 8, 12), 3, 3,
                  {STEEL, -0.02, 0.5});
        // Picks the upper left or upper right quarter of the ring. With its middle at x = 35, y =
        // -42 and a radius of 10, it meets the post at 45 and the beam at -52.
        double corner = side < 0 ? std::numbers::pi : 1.5 * std::numbers::pi;
        d.ring(at(side * (HALF_BAY - 9), -BAY_TOP + 8, 12), {10, 10}, 3, {STEEL, 0, 0.5}, corner,
               corner + TURN / 4);
    }
    d.capsule(at(-HALF_BAY + 9, -BAY_TOP - 2, 12), at(HALF_BAY - 9, -BAY_TOP - 2, 12), 3, 3,
              {STEEL, 0.02, 0.5});
}

void hall(Drawing& d) {
    d.slab({at(-HALF_BAY - 2, 2), at(-HALF_BAY - 2, -BAY_TOP - 2), at(HALF_BAY + 2, -BAY_TOP - 2),
            at(HALF_BAY + 2, 2)},
           -30, 0, {WALL, -0.42});
    for (int row = 0; row < 4; ++row) // tiles, as in a bath
        for (int i = -3; i <= 3; ++i)
            if (grain(row, i + 9, 6) > 0.25)
                d.slab({at(i * 13 - 5.6, -12 * row - 13), at(i * 13 + 5.6, -12 * row - 13),
                        at(i * 13 + 5.6, -12 * row - 3), at(i * 13 - 5.6, -12 * row - 3)},
                       -28, 0.8, {WALL, -0.36 + grain(row, i + 9, 7) * 0.06});
    for (double side : {-1.0, 1.0}) {
        d.capsule(at(side * 38, -2, -22), at(side * 38, -42, -22), 2, 2, {PIPE, -0.14, 0.3});
        d.capsule(at(side * 38, -42, -22), at(side * 12, -42, -22), 2, 2, {PIPE, -0.14, 0.3});
        d.ball(at(side * 38, -24, -18), {3.2, 2.2, 2}, {BRASS, -0.1, 0.4});
        // The halves of the floor leave a gap from -14 to 14 above the way down.
        d.slab({at(side * 14, -4), at(side * (HALF_BAY + 3), -4), at(side * (HALF_BAY + 3), 3),
                at(side * 14, 3)},
               -6, 1.4, {FLOOR, -0.16, 0.2}, {0, -0.4, 1});
    }
    d.capsule(at(-5, -44, -16), at(5, -44, -16), 1.1, 1.1, {LAMP, 0.2, 0, true});
}

// The gunner's tank. The game draws the player between the two layers of water.
void glass(Drawing& d) {
    // This picture is 36 by 56 and has its own coordinates, with the origin in its corner rather
    // than on the ground line.
    d.slab({{4, 48}, {32, 48}, {34, 55}, {2, 55}}, 6, 1.6, {BRASS, -0.04, 0.4}, {0, -0.3, 1});
    d.capsule({5, 4.5, 8}, {31, 4.5, 8}, 3, 3, {BRASS, 0.02, 0.5});
    for (double x : {5.0, 31.0}) d.capsule({x, 6, 4}, {x, 48, 4}, 1.2, 1.2, {STEEL, 0, 0.5});
    // A reflection on the glass, broken into dashes: six visible pixels, then three with an alpha
    // of 0.
    for (int y = 12; y < 40; ++y) d.dot(8, y, pixel(GLASS, 7, y % 9 < 6 ? 150 : 0));
}

void water(Drawing& d, double level, double t, int alpha) {
    // A full tank has its surface at y = 9, an empty one at 47; a level of 0.7 gives 20.4.
    double top = 47 - level * 38;
    d.fill([=](int x, int y) {
        // The waves are higher while the tank is partly full and nearly still when it is almost
        // empty or full. A whole turn of t brings them back to where they began.
        double surface = top + std::sin(x * 0.5 + t * TURN) * (level > 0.02 && level < 0.98 ? 1.3 : 0.5);
        // Keeps the water inside the glass. Below a level of 0.02 nothing is drawn, so an empty
        // tank shows no leftover line at the bottom.
        if (x < 6 || x > 29 || y > 47 || y < surface || level < 0.02) return Pixel{};
        bool crest = y < surface + 1.2;
        // The noise test adds 0 or 1 to the shade, which makes patches that drift downward as t
        // grows. The crest has its own alpha, so it stays clear even in the thin front layer.
        return pixel(WATER, crest ? 7 : 3 + (noise(x / 6.0, y / 5.0 - t * 3, 9) > 0.55), crest ? 230 : alpha);
    });
}

const Recipe RECIPE([](Album& album) {
    paintHull(album, hull, hall, [](Drawing& d) { closeShutters(d, HALF_BAY, BAY_TOP, GROUND); });
    album.sheet("collapse", SIZE, SIZE).animation("collapse", 12, 12, Once).draw([](Drawing& d, double t) {
        staves(d, std::max(t, 0.001));
        // The roof waits until 0.1, then falls faster and faster and stops 11 above the ground at
        // about t = 0.57.
        roof(d, std::min(std::pow(std::max(0.0, t - 0.1), 2) * 260, WALL_TOP - 11));
        // The hall's top edge comes down from 56 to 4 above the ground. It is set after staves and
        // roof, which are to stay whole.
        d.top = GROUND - 56 + std::min(1.0, t * 1.4) * 52;
        hall(d);
        for (int i = 0; i < 40; ++i) { // the water runs out
            // Each drop has its own delay, direction and speed. It rises, slows and is no longer
            // drawn once it is back at its starting height.
            double since = t - 0.2 - grain(i, 1, 8) * 0.3, side = grain(i, 2, 8) - 0.5;
            double rise = since * (90 + grain(i, 3, 8) * 190) - since * since * 330,
                   size = 1.2 + grain(i, 4, 8) * 2;
            if (since > 0 && rise > 0)
                d.ball(at(side * 120 + side * since * 90, -8 - rise, 30), {size, size * 1.3, size},
                       {WATER, 0.08, 0.5});
        }
    });
    album.picture("station", 36, 56, glass);
    album.picture("station/single", 36, 56, [](Drawing& d) { water(d, 0.7, 0, 255), glass(d); });
    // Makes both layers of the tank with the same animations, so they match if they are played
    // together. fill ends at the level where flush begins, and default is empty.
    auto tank = [&](const char* name, int alpha) {
        album.sheet(name, 36, 56)
            .animation("default", 1)
            .draw([](Drawing&, double) {})
            .animation("fill", 12, 14, Once)
            .draw([=](Drawing& d, double t) { water(d, t, t, alpha); })
            .animation("flush", 10, 16, Once)
            .draw([=](Drawing& d, double t) { water(d, 1 - t, t, alpha); });
    };
    // The back layer is opaque; the front one has an alpha of 90, so that the player shows through
    // it.
    tank("fill_bg", 255), tank("fill", 90);
    auto cable = [](Drawing& d, double t, bool runs) {
        for (int strand = 0; strand < 3; ++strand)
            for (double u = 0; u < 1; u += 0.04) {
                auto point = [&](double s) {
                    // Both ends of a strand are level and its middle hangs lowest. Lower strands
                    // sag more, by 8, 11 and 14, so they spread apart.
                    return Vec3{4 + s * 32,
                                4 + strand * 2.5 + std::sin(s * std::numbers::pi) * (8 + strand * 3),
                                double(strand)};
                };
                // A lit stretch of 0.14 moves toward the far end: at t = 0.5 it covers 0.5 to 0.64
                // on the first strand. The others are shifted by thirds. Adding 1 keeps the number
                // from going negative, for which fmod would give a negative rest and light too
                // much.
                bool pulse = runs && std::fmod(u + 1 - t + strand * 0.33, 1.0) < 0.14;
                d.capsule(point(u), point(u + 0.04), 1, 1,
                          pulse ? Ink{ENERGY, 0.25, 0, true} : Ink{RUBBER, 0.12});
            }
    };
    album.sheet("cables", 40, 24)
        .animation("default", 1)
        .draw([=](Drawing& d, double) { cable(d, 0, false); })
        .animation("active", 8, 14)
        .draw([=](Drawing& d, double t) { cable(d, t, true); });
    // The shredder of this Kolv: a drain for ore.
    album.sheet("shredder", 36, 36).animation("running", 10, 20, Once).draw([](Drawing& d, double t) {
        d.slab({{4, 16}, {32, 16}, {28, 34}, {8, 34}}, 4, 2, {BRASS, -0.08, 0.4}, {0, -0.2, 1});
        d.ball({18, 15, 8}, {15.5, 6, 2}, {STEEL, -0.04, 0.5});
        d.ball({18, 15, 11}, {13, 4.6, 1}, {WATER, -0.15});
        // Draws a spiral of about one and three quarter turns, which narrows from 12.4 to about
        // 0.5. The factor 0.34 flattens it to the slanted view of the drain, and t turns it once
        // round during the animation.
        for (double a = 0; a < 11; a += 0.07) {
            double far = 12.4 * (1 - a / 11.5), angle = a - t * TURN;
            d.dot(int(18 + std::cos(angle) * far), int(15 + std::sin(angle) * far * 0.34), WATER,
                  a < 8 ? 6 : 1);
        }
    });
    album.sheet("splash", 32, 24).animation("default", 8, 16, Once).draw([](Drawing& d, double t) {
        // The last moment is empty, so nothing remains of the splash if the animation stops there.
        if (t >= 1) return;
        for (int i = 0; i < 12; ++i) {
            // The drops spread evenly from -1 to 1, and the middle ones fly highest: close to the
            // centre the rise is greatest at about t = 0.46, with 7.6 pixels.
            double side = (i - 5.5) / 5.5, rise = t * (34 - std::abs(side) * 10) - t * t * 36,
                   size = 2.2 * (1 - t * 0.6);
            if (rise > -1)
                d.ball({16 + side * (4 + t * 11), 20 - rise, double(i % 3)}, {size, size * 1.3, size},
                       {WATER, 0.1, 0.5});
        }
        d.ring({16, 21, -2}, {4 + t * 10, 1 + t * 1.4}, 0.9 * (1 - t * 0.5), {WATER, 0.2, 0, true});
    });
});
} // namespace
