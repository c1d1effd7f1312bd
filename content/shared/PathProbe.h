// Carries a weapon or gadget along its Kolv's surface and turns it away from the middle.
#pragma once
#include "engine/scene/Path.h"

class PathProbe : public PathFollower {
    NODE(PathProbe, PathFollower)
public:
    Weak<Node2D> actor; // the weapon or gadget that it carries
    Vec2 rotationCenter;
    Vec2 axisModulation; // 0: turns around `rotationCenter`; up to 1: turns less, for each axis

    // `moveBy` moves by a share of the path's length, `moveTo` to that share. Both return the change.
    double moveBy(double move) { return moveTo(clamp(share() + move, 0, 1)); }
    double moveTo(double remotePosition);
    double getPathLengthModifier() const; // 1: the path has the usual length
    // The share of the path at which the actor points to a place in the world. Actors always point away from
    // the middle.
    double shareFacing(Vec2 point) const;

    void physicsStep(double dt) override;

private:
    double facing(Vec2 place) const;
};
