/*
 * Copies onto a body just the values that this layer sets. When several layers are applied in
 * turn, the last one that sets a value wins, and a body keeps what no layer sets.
 */
#include "content/shared/CarryablePhysicsOverride.h"
#include "engine/core/Text.h"
#include "engine/physics/RigidBody.h"

void CarryablePhysicsOverride::apply(RigidBody& body) const {
    if (linearDamp != IGNORED_VALUE) body.linearDamping = linearDamp;
    if (angularDamp != IGNORED_VALUE) body.angularDamping = angularDamp;
    if (gravityScale != IGNORED_VALUE) body.gravityScale = gravityScale;
    if (friction != IGNORED_VALUE) body.setFriction(friction);
}

std::string CarryablePhysicsOverride::text() const {
    return formatted("linear_damp: %s; angular_damp: %s; gravity_scale: %s; friction: %s", linearDamp,
                     angularDamp, gravityScale, friction);
}
