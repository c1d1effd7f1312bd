/*
 * Asks three rays in a fixed order, its own, the left and the right one, so with monsters on both
 * sides it turns left.
 */
#include "content/weapons/artillery/RayCastGuide.h"
#include "content/monster/Monster.h"

REGISTER(RayCastGuide, c) {}

int RayCastGuide::guide() const {
    if (canTarget(object())) return 0;
    if (canTarget(child<RayNode>("RayCastLeft")->object())) return -1;
    return canTarget(child<RayNode>("RayCastRight")->object()) ? 1 : 0;
}
bool RayCastGuide::canTarget(const Collider* collider) {
    auto monster = as<const Monster>(collider);
    return monster && monster->alive() && !monster->invulnerable;
}
