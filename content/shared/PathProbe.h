// Carries a weapon or gadget along its Kolv's surface and turns it away from the middle.
#pragma once
#include "engine/scene/Path.h"

class PathProbe : public PathFollower {
    NODE(PathProbe, PathFollower)
public:
    Weak<Node2D> actor;
    Vec2 rotationCenter;
    Vec2 axisModulation; // the share of its place, in x and y, that doesn't count for the turn

    // By a share of the way or to one; both tell how far it went.
    double moveBy(double move) { return moveTo(clamp(share() + move, 0, 1)); }
    double moveTo(double remotePosition);
    double getPathLengthModifier() const; // weapons move slower on a long way
    // Where on the way its actor, which points away from the middle, points at that place in the world.
    double shareFacing(Vec2 point) const;

    void physicsStep(double dt) override;

private:
    double facing(Vec2 place) const;
};
