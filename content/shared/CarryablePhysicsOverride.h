// One layer of the physics that act on a carryable: what it doesn't set comes from the layers below it.
#pragma once
#include "engine/core/Object.h"
#include <string>

class RigidBody;

struct CarryablePhysicsOverride {
    static constexpr double IGNORED_VALUE = -9999;

    Weak<Object> creator; // who may take it away again
    double linear_damp = IGNORED_VALUE, angular_damp = IGNORED_VALUE;
    double gravity_scale = IGNORED_VALUE, friction = IGNORED_VALUE;

    void apply(RigidBody& body) const;
    std::string text() const; // for logs
};
