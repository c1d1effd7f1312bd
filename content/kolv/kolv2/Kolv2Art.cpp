// The second Kolv is a forge: upright walls between iron ribs, a low round roof, and coals that glow through
// its grates. All its pictures have the same size; the ground line crosses its middle at (96, 112).
#include "art/Album.h"
#include "content/kolv/HullArt.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr int SIZE = 192, MIDDLE = 96, GROUND = 112;
// The round roof rises from the top of the walls, so its crown is 52 + 35 = 87 above the ground,
// at y = 25 in the picture.
constexpr double HALF_WIDTH = 76, WALL_TOP = 52, ROOF_HEIGHT = 35;
constexpr double HALF_BAY = 44, BAY_TOP = 48; // the opening through which the room inside is seen
constexpr int RIBS = 5, PLATES = 12;

// y points down from the ground line, so heights are passed as negative numbers.
Vec3 at(double x, double y, double z = 0) { return {MIDDLE + x, GROUND + y, z}; }
// The roof's height at a share of the half width.
double roofUp(double u) { return WALL_TOP + ROOF_HEIGHT * std::sqrt(std::max(0.0, 1 - u * u)); }

// The walls, drawn stone by stone. From t = 0 on they collapse, and their stones fall outward.
void walls(Drawing& d, double t) {
    for (double side : {-1.0, 1.0}) {
        for (int row = 0; row < 6; ++row)
            for (int i = 0; i < 3; ++i) {
                // Odd rows are shifted by 5 toward the opening, and the ends are cut to the range
                // from 45 to 75. In row 1 the first stone would begin at 40; cut, it reaches from
                // 45 to 50.4.
                double low = row * 8.8, shift = row % 2 * 5.0,
                       in = std::max(HALF_BAY + 1, HALF_BAY + 1 + i * 11 - shift),
                       out = std::min(HALF_WIDTH - 1, HALF_BAY + 11.4 + i * 11 - shift);
                // Leaves out slivers that the cut may produce.
                if (out - in < 2) continue;
                // Higher rows start a little earlier. A stone falls no deeper than its own height
                // above the ground, so the bottom row stays where it is. lean follows drop, so the
                // outward movement ends with the fall.
                double since = std::max(0.0, t - 0.2 - grain(row, i, 5) * 0.3 + row * 0.02),
                       drop = std::min(since * since * 420, std::max(0.0, low - grain(i, row, 6) * 8)),
                       lean = drop * 0.3 * (grain(row, i, 7) + 0.2);
                d.slab({at(side * (in + lean), -low - 8.6 + drop), at(side * (out + lean), -low - 8.6 + drop),
                        at(side * (out + lean), -low + drop), at(side * (in + lean), -low + drop)},
                       2, 1.2, {DOME, -0.12 + grain(row, i, 8) * 0.1, 0.2}, {side * 0.35, -0.1, 1});
            }
        for (int rib = 0; rib < RIBS; ++rib) { // iron ribs, from the ground to the eaves
            // Ribs stand 7.25 apart, from 46 to 75. In the collapse they shrink to a quarter, from
            // 52 to 13, while their tops bend outward by at most 12.
            double x = side * (HALF_BAY + 2 + rib * (HALF_WIDTH - HALF_BAY - 3) / (RIBS - 1)),
                   fall = std::max(0.0, t - 0.3 - rib * 0.06),
                   top = WALL_TOP * (1 - std::min(fall * fall * 6, 0.75)),
                   lean = side * std::min(fall * 26, 12.0);
            if (rib % 2 == 0) d.capsule(at(x, 1, 9), at(x + lean, -top, 9), 2.4, 2.2, {STEEL, -0.02, 0.5});
        }
    }
}

// Builds the roof from plates side by side. In the collapse each has its own delay, fall and turn;
// at t = 0 they form the closed roof.
void roof(Drawing& d, double t) {
    for (int i = 0; i < PLATES; ++i) {
        double u = i * 2.0 / PLATES - 1, v = (i + 1) * 2.0 / PLATES - 1, lean = (u + v) / 2;
        // The delay is greater near the middle, by nearly 0.1, so the roof tends to break from its
        // ends inward.
        double since = std::max(0.0, t - 0.1 - grain(i, 1, 9) * 0.25 - (1 - std::abs(lean)) * 0.1);
        double drop = std::min(since * since * 330, WALL_TOP - 6 - grain(i, 2, 9) * 10),
               turn = (grain(i, 3, 9) - 0.5) * since * 2.4;
        // The hinge falls along with the corners, so the arm between them is the same at any drop
        // and the turn doesn't distort the plate.
        Vec3 hinge = at(lean * HALF_WIDTH, -WALL_TOP - 10 + drop);
        std::vector<Vec3> corners;
        // Three points follow the curve of the roof. The two after them form the lower edge, 1
        // pixel below the top of the wall, so that no gap shows.
        for (double w : {u, (u + v) / 2, v}) corners.push_back(at(w * HALF_WIDTH, -roofUp(w) + drop));
        corners.push_back(at(v * HALF_WIDTH, -WALL_TOP + 1 + drop));
        corners.push_back(at(u * HALF_WIDTH, -WALL_TOP + 1 + drop));
        for (Vec3& p : corners) {
            Vec3 arm = p - hinge;
            p = hinge + Vec3{arm.x * std::cos(turn) - arm.y * std::sin(turn),
                             arm.x * std::sin(turn) + arm.y * std::cos(turn), 0};
        }
        d.slab(corners, 4, 1.6, {i % 4 == 2 ? STEEL : PLATE, -0.08 + grain(i, 4, 9) * 0.07, 0.4},
               {lean * 1.1, -0.7, 1});
    }
}

// A grate: coals behind bars.
void grate(Drawing& d, double x, double y, double half, double high, int bars) {
    // Draws the grate's rectangle, widened by rim on all sides, so that one shape serves for the
    // frame and the dark inside.
    auto pane = [&](double rim, double z, Ink ink) {
        d.slab({at(x - half - rim, y - high - rim), at(x + half + rim, y - high - rim),
                at(x + half + rim, y + rim), at(x - half - rim, y + rim)},
               z, 1, ink, {0, -0.3, 1});
    };
    pane(2.4, 9, {STEEL, -0.08, 0.4}), pane(0, 12, {RUBBER, -0.25});
    for (int i = 0; i < bars; ++i) {
        // The glowing strips are centred in equal parts of the width: with half = 6 and 3 bars
        // they are at x - 4, x and x + 4. Adding 99 keeps the seed positive for the left grate at
        // -60 and gives the three grates different patterns.
        double place = x - half + (i + 0.5) * 2 * half / bars, heat = grain(i, int(x) + 99, 10);
        d.capsule(at(place, y - high + 1.4, 14), at(place, y - 1, 14), 1.1, 1.3,
                  {FIRE, -0.16 + heat * 0.24, 0, true});
    }
}

// Draws the standing walls and roof with t = 0, the same code as in the collapse, and then puts
// the beams, grates and rail in front of them.
void hull(Drawing& d) {
    walls(d, 0);
    roof(d, 0);
    for (double side : {-1.0, 1.0}) {
        d.capsule(at(side * (HALF_BAY - 8), -BAY_TOP - 2, 11), at(side * (HALF_WIDTH + 1), -WALL_TOP, 11),
                  2.6, 2.6, {TRIM, 0.02, 0.4});
        d.slab({at(side * (HALF_BAY + 1), -7), at(side * (HALF_WIDTH - 1), -7),
                at(side * (HALF_WIDTH + 3), 3), at(side * (HALF_BAY + 1), 3)},
               12, 2, {STEEL, -0.08, 0.3}, {side * 0.3, -0.2, 1});
        d.capsule(at(side * (HALF_BAY + 1), -3, 12), at(side * (HALF_BAY + 1), -BAY_TOP + 9, 12), 2.8, 2.8,
                  {TRIM, 0.02, 0.4});
        d.capsule(at(side * (HALF_BAY + 1), -BAY_TOP + 9, 12), at(side * (HALF_BAY - 8), -BAY_TOP - 1, 12),
                  2.8, 2.8, {TRIM, 0.02, 0.4});
        grate(d, side * 60, -16, 6, 9, 3);
    }
    d.capsule(at(-HALF_BAY + 8, -BAY_TOP - 1, 12), at(HALF_BAY - 8, -BAY_TOP - 1, 12), 2.8, 2.8,
              {TRIM, 0.04, 0.4});
    grate(d, 0, -60, 24, 10, 9);
    for (int i = -30; i < 30; ++i) { // the rail for the blade
        auto rail = [](int step) {
            // A step is 3 degrees, so -30 to 30 covers the half turn from the left eaves to the
            // right. The sine spaces the points evenly along the curve; equal steps in x would be
            // too coarse at its steep ends.
            double u = std::sin(step * TURN / 120);
            return at(u * (HALF_WIDTH + 1), -roofUp(u) - 0.6, 12);
        };
        d.capsule(rail(i), rail(i + 1), 1.5, 1.5, {STEEL, 0.06, 0.6});
    }
    // Upright rails go on from the ends of the curve at x = 77 down almost to the ground.
    for (double side : {-1.0, 1.0})
        d.capsule(at(side * (HALF_WIDTH + 1), -WALL_TOP, 12), at(side * (HALF_WIDTH + 1), -5, 12), 1.5, 1.5,
                  {STEEL, 0.06, 0.6});
}

// The Kolv's hall: tools on the wall, in the light of the fire.
void hall(Drawing& d) {
    d.slab({at(-HALF_BAY - 2, 2), at(-HALF_BAY - 2, -BAY_TOP - 3), at(HALF_BAY + 2, -BAY_TOP - 3),
            at(HALF_BAY + 2, 2)},
           -30, 0, {WALL, -0.42});
    // The grain test leaves some places bare, and odd rows are shifted by about half a stone.
    for (int row = 0; row < 5; ++row)
        for (int i = -4; i <= 4; ++i)
            if (grain(row, i + 9, 11) > 0.35) {
                double x = i * 11 + row % 2 * 5.0;
                d.slab({at(x - 4.8, -row * 10 - 10.4), at(x + 4.8, -row * 10 - 10.4),
                        at(x + 4.8, -row * 10 - 2), at(x - 4.8, -row * 10 - 2)},
                       -28, 0.7, {WALL, -0.37 + grain(row, i + 9, 12) * 0.06});
            }
    d.capsule(at(6, -38, -24), at(36, -38, -24), 0.9, 0.9, {PIPE, -0.1, 0.2});
    for (int i = 0; i < 3; ++i) { // tongs, hammer, a blade that isn't done yet
        double x = 12 + i * 9;
        d.capsule(at(x, -37, -22), at(x, -24 + i, -22), 0.9, i == 2 ? 1.8 : 0.9, {STEEL, -0.2, 0.3});
        if (i == 1) d.capsule(at(x - 3, -23, -20), at(x + 3, -23, -20), 1.8, 1.8, {STEEL, -0.16, 0.3});
    }
    // The gap from -14 to 14 between the halves of the floor leaves the way down open.
    for (double side : {-1.0, 1.0})
        d.slab({at(side * 14, -4), at(side * (HALF_BAY + 3), -4), at(side * (HALF_BAY + 3), 3),
                at(side * 14, 3)},
               -6, 1.4, {FLOOR, -0.16, 0.2}, {0, -0.4, 1});
    d.capsule(at(-5, -44, -16), at(5, -44, -16), 1.1, 1.1, {LAMP, 0.2, 0, true});
}

const Recipe RECIPE([](Album& album) {
    paintHull(album, hull, hall, [](Drawing& d) { closeShutters(d, HALF_BAY, BAY_TOP, GROUND); });
    album.sheet("collapse", SIZE, SIZE).animation("collapse", 12, 12, Once).draw([](Drawing& d, double t) {
        walls(d, std::max(t, 0.001));
        roof(d, std::max(t, 0.001));
        // The top edge comes down from 56 to 4 above the ground and arrives at about t = 0.71.
        // Walls and roof are drawn before it is set, so it doesn't cut them.
        d.top = GROUND - 56 + std::min(1.0, t * 1.4) * 52;
        hall(d);
        for (int i = 0; i < 26; ++i) { // the coals fly out
            // A coal flies like a thrown stone: speed times time minus 330 times time squared.
            // With a speed of 200 it is 40 - 13.2 = 26.8 up after 0.2 and back at its start after
            // about 0.61.
            double since = t - 0.15 - grain(i, 1, 13) * 0.3, side = grain(i, 2, 13) - 0.5,
                   rise = since * (120 + grain(i, 3, 13) * 170) - since * since * 330,
                   size = 0.8 + grain(i, 4, 13) * 1.3;
            // Coals are drawn only after their delay and until they are back at the height where
            // they began.
            if (since > 0 && rise > 0)
                d.ball(at(side * (110 + since * 90), -12 - rise, 30), {size, size, 1}, {FIRE, 0.15, 0, true});
        }
    });
});
} // namespace
