// One layer of a carryable's physical values. Values that it doesn't set come from the layers below it.
#pragma once
#include "engine/core/Object.h"
#include <string>

class RigidBody;

struct CarryablePhysicsOverride {
    static constexpr double IGNORED_VALUE = -9999;

    Weak<Object> creator; // only this object may remove the override
    double linearDamp = IGNORED_VALUE, angularDamp = IGNORED_VALUE;
    double gravityScale = IGNORED_VALUE, friction = IGNORED_VALUE;

    void apply(RigidBody& body) const;
    std::string text() const; // for logs
};
