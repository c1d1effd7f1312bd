// Carries a weapon or gadget along its Kolv's surface and turns it away from the Kolv's middle.
#pragma once
#include "engine/scene/Path.h"

class PathProbe : public PathFollower {
    NODE(PathProbe, PathFollower)
public:
    Weak<Node2D> actor; // the weapon or gadget that it carries
    Vec2 rotationCenter;
    // For each axis, 0 to 1: how much of the actor's position is ignored when it turns away from the middle.
    // With x = 1 it always points straight up.
    Vec2 axisModulation;

    // Places on the path are shares of its length. `moveBy` adds to the present share, `moveTo` sets it. Both
    // return the change.
    double moveBy(double move) { return moveTo(clamp(share() + move, 0, 1)); }
    double moveTo(double remotePosition);
    double getPathLengthModifier() const; // 1: the path has the usual length
    // The share of the path at which the actor would point to a place in the world. It can't turn by itself,
    // as it always points away from the middle.
    double shareFacing(Vec2 point) const;

    void physicsStep(double dt) override;

private:
    double facing(Vec2 place) const;
};
