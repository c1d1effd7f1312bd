/*
 * Each frame moves the points one by one by the sum of three pushes: from near points, from the
 * walls and, for points that almost touch, in a random direction.
 */
#include "sandbox/DistributePoints.h"
#include "engine/input/Input.h"
#include "engine/ui/ColourRect.h"

REGISTER(DistributePoints, c) {}

namespace {
constexpr Vec2 FIELD{600, 400};
constexpr double PUSH_REACH = 50, TOO_NEAR = 5, RANDOM_PUSH = 500, WALL_PUSH = 0.25, SPEED = 2.1;

// The push of the walls on both sides. A wall that is nearer than a pixel counts as a pixel away.
double fromWalls(double at, double size) {
    // Positive pushes away from the lower wall. At 100 of 600 it is 6 - 1.2 = 4.8, in the middle
    // 0.
    return size / std::max(at, 1.0) - size / std::max(size - at, 1.0);
}
} // namespace

void DistributePoints::addPoint() {
    Random& dice = Program::current->random;
    auto shown = child("ColorRect")->add(make<ColourRect>());
    shown->setSize({3, 3});
    double x = dice.real(0, FIELD.x), y = dice.real(0, FIELD.y);
    shown->setPosition({x, y});
    points.push_back({shown, dice.real(0.6, 1.4)});
}

Vec2 DistributePoints::pushOn(const Point& point) const {
    Vec2 at = point.shown->position(), push;
    for (auto& other : points) {
        Vec2 away = at - other.shown->position();
        if (&other == &point || away.length() > PUSH_REACH) continue;
        push += FIELD * away * (other.weight / std::max(away.lengthSquared(), 1.0));
        // Points on the same spot have no direction away from each other, so the push above is
        // zero. The random one parts them.
        if (away.length() < TOO_NEAR)
            push += Vec2(RANDOM_PUSH, RANDOM_PUSH).rotated(Program::current->random.real(0, TAU));
    }
    return push +
           Vec2(fromWalls(at.x, FIELD.x), fromWalls(at.y, FIELD.y)) * (double(points.size()) * WALL_PUSH);
}

void DistributePoints::frame(double dt) {
    if (input().isHeld("cheats")) addPoint();
    for (auto& point : points) {
        // Points moved earlier in this loop already push from their new places.
        Vec2 next = point.shown->position() + pushOn(point) * (SPEED * dt);
        point.shown->setPosition(next.max({}).min(FIELD));
    }
}
