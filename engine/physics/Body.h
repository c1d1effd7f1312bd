// A solid body. A FixedBody stands still, the physics moves a RigidBody, and game code moves a MovedBody.
#pragma once
#include "engine/physics/Collider.h"
#include <vector>

class Body : public Collider {
    NODE(Body, Collider)
public:
    // Where two bodies touch, the higher bounce counts. If either has no friction, they slide.
    double friction() const { return ownFriction; }
    double bounce() const { return ownBounce; }
    void setFriction(double friction);
    void setBounce(double share); // the share of its speed with which it bounces back, 0 to 1

    virtual Vec2 velocity() const { return {}; } // pixels a second

    // The two bodies pass through each other, whatever their layers are.
    void ignore(Body* other, bool ignored = true);
    bool ignores(const Body* other) const;

protected:
    virtual void onSurfaceChanged();

private:
    double ownFriction = 0.5, ownBounce = 0;
    std::vector<uint64_t> ignored; // ids of bodies that it passes through
};

// A body that stands still: a floor, a wall or a blocker.
class FixedBody : public Body {
    NODE(FixedBody, Body)
public:
    Kind kind() const override { return Kind::Fixed; }
};
