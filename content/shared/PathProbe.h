// Carries a weapon or gadget along its Kolv's surface and turns it away from the middle.
#pragma once
#include "engine/scene/Path.h"

class PathProbe : public PathFollower {
    NODE(PathProbe, PathFollower)
public:
    Weak<Node2D> actor;
    Vec2 rotationCenter;
    Vec2 axisModulation; // how much of x and y is ignored for the rotation

    // Move along the path by a share of its length, or to one. Both return how far it has moved.
    double moveBy(double move) { return moveTo(clamp(share() + move, 0, 1)); }
    double moveTo(double remotePosition);
    double getPathLengthModifier() const; // weapons move slower on a long path
    // The share of the path at which the actor points to a place in the world. Actors always point away from
    // the middle.
    double shareFacing(Vec2 point) const;

    void physicsStep(double dt) override;

private:
    double facing(Vec2 place) const;
};
