// A glass coil over two flasks. Beads of water run down in the coil. The water in the flasks is a separate
// picture.
#include "art/Album.h"
#include <cmath>
#include <numbers>

namespace {
constexpr int WIDTH = 44, HEIGHT = 32;
constexpr double TURN = 2 * std::numbers::pi, MIDDLE = WIDTH / 2.0;

// The point of the coil at a share of its length.
Vec3 onCoil(double share) {
    // Three turns, 8 pixels to either side, run from y = 4 down to y = 17, where the flasks' pipes
    // begin. At share 0.25 the point is (14, 7.25, 0).
    return {MIDDLE + std::sin(share * TURN * 3) * 8, 4 + share * 13, std::cos(share * TURN * 3) * 5};
}

void flask(Drawing& d, double side) {
    double x = MIDDLE + side * 9;
    d.capsule({MIDDLE, 17, 3}, {x, 17, 3}, 0.9, 0.9, {GLASS, 0, 0.9});
    d.ball({x, 25, 4}, {5, 4.6, 3}, {GLASS, -0.36, 0.9});
    d.capsule({x, 17.5, 4}, {x, 21, 4}, 1.6, 1.8, {GLASS, -0.08, 0.9});
    d.capsule({x - 1.6, 17.4, 6}, {x + 1.6, 17.4, 6}, 0.8, 0.8, {BRASS, 0.08, 0.5});
}

void condenser(Drawing& d, double t, bool works) {
    d.slab({{4, 29}, {40, 29}, {42, 32}, {2, 32}}, 6, 1, {BRASS, -0.04, 0.4}, {0, -0.3, 1});
    for (double side : {-1.0, 1.0})
        d.capsule({MIDDLE + side * 14, 3, 0}, {MIDDLE + side * 14, 29, 0}, 1.1, 1.1, {STEEL, 0, 0.5});
    d.capsule({MIDDLE - 14, 2.6, 2}, {MIDDLE + 14, 2.6, 2}, 1.7, 1.7, {BRASS, 0.04, 0.5});
    constexpr int PIECES = 60;
    // Neighbouring pieces share an end, so the 60 straight pieces, 20 to a turn, look like one
    // bent tube.
    for (int i = 0; i < PIECES; ++i)
        d.capsule(onCoil(double(i) / PIECES), onCoil(double(i + 1) / PIECES), 1.3, 1.3, {GLASS, 0.04, 0.9});
    // Only the left flask is drawn here; the right one is a picture of its own, so that it can be
    // hidden.
    flask(d, -1);
    for (int drop = 0; works && drop < 4; ++drop) {
        // The beads are a quarter of the coil apart, and fmod brings them back to the top. At t =
        // 1 they are where they were at t = 0, so the loop has no jump.
        Vec3 at = onCoil(std::fmod(t + drop / 4.0, 1));
        d.ball({at.x, at.y, at.z + 3}, {1.5, 1.5, 1}, {WATER, 0.2, 0, true});
    }
    d.ball({MIDDLE, 2.6, 6}, {2, 2, 1},
           {works ? LAMP : RUBBER, works ? 0.15 + 0.1 * std::sin(t * TURN) : 0, 0, works});
}

const Recipe RECIPE([](Album& album) {
    auto& sheet = album.sheet("condenser", WIDTH, HEIGHT);
    sheet.animation("idle", 1).draw([](Drawing& d, double t) { condenser(d, t, false); });
    sheet.animation("active", 12, 10).draw([](Drawing& d, double t) { condenser(d, t, true); });
    // Has the sheet's size, so that the flask lines up with the station when both pictures lie at
    // the same place.
    album.picture("flask", WIDTH, HEIGHT, [](Drawing& d) { // the second flask, on the right
        d.bottom = 28;
        flask(d, 1);
    });
    album.picture("droplet", 2, 2, [](Drawing& d) { d.stamp(0, 0, WATER, {"67", "56"}); });
    album.picture("glint", 5, 5,
                  [](Drawing& d) { d.stamp(0, 0, WATER, {"..6..", "..7..", "67776", "..7..", "..6.."}); });
    album.picture("water", 8, 6, [](Drawing& d) {
        d.fill([](int x, int y) {
            // An ellipse around (3.5, 2) without its top row gives a round bottom under a flat
            // surface, which is row 1.
            double far = std::hypot((x - 3.5) / 4, (y - 2) / 3.6);
            if (far > 1 || y < 1) return Pixel{};
            return pixel(WATER, y == 1 ? 7 : x < 3 ? 5 : 4);
        });
    });
});
} // namespace
