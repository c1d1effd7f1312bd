// The rockman: a heap of stones with a fire inside. It walks on all fours and stands up at the hull.
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double TURN = 2 * std::numbers::pi;
constexpr double GROUND = 34, X = 20;

// Draws one stone as a slab with seven corners, turned around its middle. The corners lie between
// -1 and 1 on both axes, so wide and high are half the size: a wide of 4 gives a stone about 8
// pixels across.
void stone(Drawing& d, Vec3 at, double wide, double high, double turn, double shade, int seed) {
    std::vector<Vec3> corners;
    for (auto [u, v] : {std::pair{-1.0, -0.5},
                        {-0.5, -1.0},
                        {0.6, -1.0},
                        {1.0, -0.4},
                        {0.9, 0.7},
                        {0.3, 1.0},
                        {-0.8, 0.9}}) {
        // The number of corners so far serves as the corner's own number, so each corner gets a
        // different grain.
        double x = u * wide * (0.9 + grain(seed, corners.size(), 3) * 0.2), y = v * high;
        corners.push_back(
            {at.x + x * std::cos(turn) - y * std::sin(turn), at.y + x * std::sin(turn) + y * std::cos(turn)});
    }
    d.slab(corners, at.z, 1.8, {SHELL, shade, 0.3}, {-0.1, -0.2, 1});
}

struct Pose {
    double up = 0; // 0 on all fours, 1 upright
    // x moves the whole figure. y moves only the trunk, head and shoulders, and the feet stay on
    // the ground. lean is in radians.
    double x = 0, y = 0, lean = 0;
    // Pixels by which the fists are ahead of the body's middle, and above the height at which they rest.
    double nearX = 7, nearY = 0, farX = 9, farY = 0;
    double stepNear = 0, stepFar = 0;
    double apart = 0; // 0: whole, 1: only a few pebbles are left
    bool awake = true;
};

// Puts the figure together from eleven stones. Each call of put takes the next number, which seeds
// the stone's outline and its path when the figure falls apart, so a new stone in the middle
// changes all that follow.
void rockman(Drawing& d, const Pose& p) {
    // The chest is at 24.5 on all fours and at 20 upright. ahead runs the other way, from 1 to 0,
    // and pushes the head forward while the figure is down.
    double x = X + p.x, chest = GROUND - 9.5 - p.up * 4.5 + p.y, ahead = 1 - p.up;
    int count = 0;
    auto put = [&](Vec3 at, double wide, double high, double turn, double shade) {
        int i = count++;
        if (p.apart > 0) { // the stones fly out, fall and shrink
            // Stones keep their size until apart is 0.4 and end at 22% of it when apart is 1.
            double side = grain(i, 2, 8) - 0.5, shrink = 1 - std::max(0.0, p.apart - 0.4) * 1.3;
            wide *= shrink, high *= shrink, turn += side * p.apart * 5;
            at.x += side * p.apart * 26;
            // The linear part lifts the stone and the square soon outweighs it: with a grain of
            // 0.5 it is back at its old height when apart is about 0.28. The limit uses the
            // shrunken height, so that the stone comes to rest on the ground.
            at.y =
                std::min(GROUND - high, at.y - p.apart * (10 + grain(i, 1, 8) * 14) + p.apart * p.apart * 60);
        }
        stone(d, at, wide, high, turn, shade, i);
    };
    // A positive z means the near arm, whose shoulder sits 5 pixels further back than the far one.
    auto arm = [&](double fistX, double fistY, double z, double shade) {
        Vec3 shoulder{x + (z > 0 ? -1.5 : 3.5) + ahead * 1.5, chest - 3.5, z};
        // On all fours the fist rests on the ground at 30.4, however the body bobs. Upright it
        // hangs from the chest, at 25.5 if y is 0.
        Vec3 fist{x + fistX, std::lerp(GROUND - 3.6, chest + 5.5, p.up) - fistY, z + 2};
        put((shoulder + fist) * 0.5, 3.2, 2.8, 0.2, shade - 0.06);
        put(shoulder, 4.2, 3.8, -0.3, shade + 0.04);
        put(fist, 4.4, 3.9, 0.1, shade + 0.06);
    };
    put({x - 1 - ahead * 3 + p.stepFar + p.up * 3.5, GROUND - 3, -10}, 3, 3.2, 0, -0.14);
    arm(p.farX, p.farY, -12, -0.14);
    put({x - 4 - ahead * 2.5 + p.stepNear + p.up, GROUND - 3, 2}, 3.3, 3.2, 0, -0.02);
    put({x - 1, chest + 4, 0}, 5.6, 3.6, p.lean, -0.1);
    put({x, chest - 1.5, 4}, 7.4, 5.4, p.lean - ahead * 0.15, 0);
    Vec3 head{x + 3 + ahead * 4.5 + p.lean * 8, chest - 7.6 + ahead * 3.4, 7};
    put(head, 3.9, 3.1, p.lean, 0.08);
    // The fire and the eyes don't go through put and so don't fly off with the stones. They must
    // vanish before the gaps get wide, or they would hang in the air.
    if (p.apart < 0.35) {
        // The fire shows between the stones.
        for (auto [dx, dy] : {std::pair{3.0, 2.4}, {1.4, 3.6}, {4.6, 1.6}})
            d.ball({x + dx, chest + dy, 10}, {1.2, 0.9, 1}, {FIRE, p.awake ? -0.05 : -0.4, 0, true});
        if (p.awake)
            for (double eye : {0.4, 2.8}) d.ball(head + Vec3{eye, 0, 4}, {0.9, 0.8, 1}, {FIRE, 0.2, 0, true});
    }
    arm(p.nearX, p.nearY, 14, 0.04);
}

const Recipe RECIPE([](Album& album) {
    Sheet& sheet = album.sheet("rockman", 48, 36);
    sheet.animation("walk", 8, 9).draw([](Drawing& d, double t) {
        // In the first half of the loop the near fist slides back on the ground, and in the second
        // it swings forward through the air. The far fist does the opposite, and each foot moves
        // against the fist on its side. The body rises twice per loop.
        double step = std::cos(t * TURN) * 3, lift = std::sin(t * TURN);
        rockman(d, {.y = std::abs(lift) * -1.4,
                    .lean = lift * 0.1,
                    .nearX = 7 + step,
                    .nearY = std::max(0.0, -lift) * 3.6,
                    .farX = 8 - step,
                    .farY = std::max(0.0, lift) * 3.6,
                    .stepNear = -step,
                    .stepFar = step});
    });
    sheet.animation("standup", 7, 10, Once).draw([](Drawing& d, double t) {
        // Starts and stops gently: a t of 0.25 gives 0.16, and 0.5 gives 0.5. At the end the fists
        // are at 7 and 6, where "attack" begins.
        double up = t * t * (3 - 2 * t);
        rockman(d, {.up = up, .lean = -0.2 * std::sin(t * 3), .nearX = 8 - up * 1, .farX = 8 - up * 2});
    });
    // Two blows. The second, heavy one lands in frame 9.
    sheet.animation("attack", 12, 14).draw([](Drawing& d, double t) {
        // The near fist is furthest back and highest in frame 7 and reaches 12 in frame 9. The far
        // fist strikes in frames 3 and 4, while the near one draws back. The body follows the near
        // fist, from -2.8 to 2.6.
        constexpr double NEAR[12] = {7, 6, 3, 0, -3, -5, -6, -6, 2, 12, 11, 9};
        constexpr double HIGH[12] = {0, 0, 1, 3, 6, 9, 11, 12, 9, 3, 2, 1};
        constexpr double FAR[12] = {6, 2, -1, 9, 11, 8, 7, 6, 4, 1, 2, 4};
        // Adding a half rounds to the nearest frame, as a product just below a whole number would
        // otherwise give the frame before. The last t of this loop is 11/12, so the index stays
        // within the tables.
        int i = int(t * 12 + 0.5);
        rockman(d, {.up = 1,
                    .x = NEAR[i] * 0.3 - 1,
                    .lean = NEAR[i] * 0.02,
                    .nearX = NEAR[i],
                    .nearY = HIGH[i],
                    .farX = FAR[i],
                    .farY = i == 3 || i == 4 ? 4.0 : 1,
                    .stepNear = 2,
                    .stepFar = -2});
    });
    sheet.animation("hit", 4, 12).draw([](Drawing& d, double t) {
        // The near fist moves against the shake and so stays in place while the body jolts.
        double shake = std::sin(t * TURN);
        rockman(d, {.up = 0.7,
                    .x = -1 + shake,
                    .lean = -0.25,
                    .nearX = 5 - shake,
                    .nearY = 3,
                    .farX = 3 + shake,
                    .farY = 3,
                    .awake = t < 0.5});
    });
    sheet.animation("die", 10, 13, Once).draw([](Drawing& d, double t) {
        rockman(d, {.up = 0.9, .nearX = 7, .farX = 5, .apart = t < 0.1 ? 0.02 : t, .awake = t < 0.12});
    });
});
} // namespace
