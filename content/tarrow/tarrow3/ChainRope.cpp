/*
 * Simulates a chain as 25 points that keep their motion by remembering where they were a step
 * earlier. Each lay moves the inner points on, pins both ends, and then shortens overlong pieces
 * in several passes, as mending one piece can stretch its neighbours. pull skips the simulation
 * and draws the points toward the first one.
 */
#include "content/tarrow/tarrow3/ChainRope.h"
#include "systems/style/Style.h"

REGISTER(ChainRope, c) {}

namespace {
constexpr double CHAIN_DAMPING = 0.97; // share of the chain's motion that is left after each step
constexpr double GRAVITY = 157;        // pixels a second squared
constexpr int CHAIN_SOLVER_ITERATIONS = 10;
} // namespace

void ChainRope::onReady() { Style->init(this); }

void ChainRope::lay(Vec2 from, Vec2 to, double length, double dt) {
    if (points.size() != PIECES + 1) {
        points.clear();
        for (size_t i = 0; i <= PIECES; ++i) points.push_back(from.lerp(to, double(i) / PIECES));
        before = points;
    }
    for (size_t i = 1; i < PIECES; ++i) {
        Vec2 drift = (points[i] - before[i]) * CHAIN_DAMPING;
        before[i] = points[i];
        points[i] += drift + Vec2(0, GRAVITY * dt * dt);
    }
    points[0] = before[0] = from;
    points[PIECES] = before[PIECES] = to;
    // If the ends are farther apart than length, the pieces share the real distance, which pulls
    // the chain straight.
    double rest = std::max(length, from.distanceTo(to)) / PIECES;
    for (int pass = 0; pass < CHAIN_SOLVER_ITERATIONS; ++pass)
        for (size_t i = 0; i < PIECES; ++i) {
            Vec2 way = points[i + 1] - points[i];
            double far = way.length();
            if (far <= rest) continue; // a chain pulls, but never pushes
            Vec2 correction = way * ((far - rest) / far);
            bool isFirst = i == 0, isLast = i + 1 == PIECES;
            // A piece of 5 with a rest of 3 moves each of its ends by 1; next to a pinned end, the
            // inner point moves the full 2.
            if (!isFirst) points[i] += correction * (isLast ? 1 : 0.5);
            if (!isLast) points[i + 1] += -correction * (isFirst ? 1 : 0.5);
        }
}

double ChainRope::pull(double pixels) {
    if (points.empty()) return 0;
    for (Vec2& point : points) point = point.moveToward(points[0], pixels);
    // Clears the swing, so a later lay starts from rest.
    before = points;
    return points[0].distanceTo(tip());
}

double ChainRope::tipAngle() const {
    Vec2 way = points.empty() ? Vec2() : tip() - points[0];
    return way == Vec2() ? Vec2::UP.angle() : way.angle();
}
