#include "content/shared/PathProbe.h"

REGISTER(PathProbe, c) { c.field("axisModulation", &PathProbe::axisModulation); }

namespace {
constexpr double USUAL_LENGTH = 200;  // pixels
constexpr double LOWEST_POINT = 0.01; // radians: there it counts as turned the other way
} // namespace

void PathProbe::physicsStep(double) {
    if (!actor) return;
    double facing = (position() - position() * axisModulation - rotationCenter).angle() + PI / 2;
    if (facing >= PI - LOWEST_POINT) facing -= TAU;
    actor->setRotation(clamp(facing, -PI, PI));
    actor->setPosition(position());
}

double PathProbe::moveTo(double remotePosition) {
    double before = share();
    setShare(remotePosition);
    return remotePosition - before;
}
double PathProbe::getPathLengthModifier() const {
    auto path = as<Path>(parent());
    return path ? path->curve->length() / USUAL_LENGTH : 1;
}
