/*
 * Moves an actor along a path and turns it by a rule that depends on its place alone. As place and
 * angle are tied together, aiming means searching the path for the share with the right angle.
 */
#include "content/shared/PathProbe.h"

REGISTER(PathProbe, c) { c.field("axisModulation", &PathProbe::axisModulation); }

namespace {
constexpr double USUAL_PATH_LENGTH = 200;
constexpr double PI_TOLERANCE_RADIANS = 0.01; // an angle this close to PI counts as -PI
} // namespace

// A place straight above the centre gives 0 and one to its right PI / 2, if no axis is modulated.
// Angles from just below PI on become -PI, so that the actor doesn't flip between the two ends of
// the range.
double PathProbe::facing(Vec2 place) const {
    double angle = (place - place * axisModulation - rotationCenter).angle() + PI / 2;
    return clamp(angle >= PI - PI_TOLERANCE_RADIANS ? angle - TAU : angle, -PI, PI);
}
void PathProbe::physicsStep(double) {
    if (!actor) return;
    actor->setRotation(facing(position()));
    actor->setPosition(position());
}

double PathProbe::shareFacing(Vec2 point) const {
    constexpr int PARTS = 24, HALVINGS = 12;
    auto path = as<Path>(parent());
    Vec2 goal = path->toLocal(point);
    auto miss = [&](double share) {
        Vec2 place = path->curve->at(share * path->curve->length());
        return angleDifference(facing(place), (goal - place).angle() + PI / 2);
    };
    // First tries 25 evenly spaced shares, because the miss may cross zero more than once and
    // halving alone could settle on a poor crossing.
    double best = 0;
    for (int i = 1; i <= PARTS; ++i)
        if (double share = double(i) / PARTS; std::abs(miss(share)) < std::abs(miss(best))) best = share;
    double low = std::max(0.0, best - 1.0 / PARTS), high = std::min(1.0, best + 1.0 / PARTS);
    bool before = miss(low) > 0;
    // No solution: the weapon is at an end of the path and can't turn any farther.
    if (before == miss(high) > 0) return best;
    // Keeps the change of sign between `low` and `high`. Twelve halvings shrink a range of 1/12 to
    // about 0.00002 of the path.
    for (int i = 0; i < HALVINGS; ++i) {
        double middle = (low + high) / 2;
        (miss(middle) > 0 == before ? low : high) = middle;
    }
    return (low + high) / 2;
}

double PathProbe::moveTo(double remotePosition) {
    double before = share();
    setShare(remotePosition);
    return remotePosition - before;
}
double PathProbe::getPathLengthModifier() const {
    auto path = as<Path>(parent());
    return path ? path->curve->length() / USUAL_PATH_LENGTH : 1;
}
