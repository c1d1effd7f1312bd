#include "content/shared/CarryablePhysicsOverride.h"
#include "engine/core/Text.h"
#include "engine/physics/RigidBody.h"

void CarryablePhysicsOverride::apply(RigidBody& body) const {
    if (linear_damp != IGNORED_VALUE) body.linearDamping = linear_damp;
    if (angular_damp != IGNORED_VALUE) body.angularDamping = angular_damp;
    if (gravity_scale != IGNORED_VALUE) body.gravityScale = gravity_scale;
    if (friction != IGNORED_VALUE) body.setFriction(friction);
}

std::string CarryablePhysicsOverride::text() const {
    return formatted("linear_damp: %s; angular_damp: %s; gravity_scale: %s; friction: %s", linear_damp,
                     angular_damp, gravity_scale, friction);
}
