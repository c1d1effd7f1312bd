// Something solid. FixedBody stands, RigidBody falls and tumbles, MovedBody goes where code says.
#pragma once
#include "engine/physics/Collider.h"
#include <vector>

class Body : public Collider {
    NODE(Body, Collider)
public:
    // Where two bodies touch, the bouncier one decides; without friction of one of them they slide.
    double friction() const { return ownFriction; }
    double bounce() const { return ownBounce; }
    void setFriction(double friction);
    void setBounce(double share); // of the speed into the surface; 1 keeps all

    virtual Vec2 velocity() const { return {}; } // pixels a second

    // Neither is stopped by the other, whatever their layers say.
    void ignore(Body* other, bool ignored = true);
    bool ignores(const Body* other) const;

protected:
    virtual void onSurfaceChanged();

private:
    double ownFriction = 0.5, ownBounce = 0;
    std::vector<uint64_t> ignored; // ids
};

// Floors, walls and blockers.
class FixedBody : public Body {
    NODE(FixedBody, Body)
public:
    Kind kind() const override { return Kind::Fixed; }
};
