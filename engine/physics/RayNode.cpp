/*
 * Keeps a ray node in the Space's list while it is in the tree and not away, and casts its ray
 * from its present place. The result is stored twice: as a plain Hit and as a weak reference to
 * the object.
 */
#include "engine/physics/RayNode.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Space.h"

REGISTER(RayNode, c) {
    c.field("target", &RayNode::target)
        .field("mask", &RayNode::maskSet, &RayNode::setMaskSet)
        .field("bodies", &RayNode::bodies)
        .field("areas", &RayNode::areas)
        .field("fromInside", &RayNode::fromInside)
        .field("off", &RayNode::isOff, &RayNode::setOff);
}

void RayNode::onPresence() {
    auto& rays = physics().space().rays;
    // Erasing first keeps the node from being listed twice when its presence changes repeatedly.
    std::erase(rays, this);
    if (isInTree() && !isAway()) rays.push_back(this);
}

void RayNode::setOff(bool value) {
    off = value;
    if (off) last = {}, seen = nullptr;
}

Hit RayNode::castNow() {
    Transform world = globalTransform();
    ray.from = world.position;
    ray.to = world.toOuter(target);
    ray.mask = mask, ray.bodies = bodies, ray.areas = areas, ray.fromInside = fromInside;
    // Starts from a fresh copy, so that owner ids from earlier casts don't pile up.
    ray.except = except;
    if (auto owner = ancestor<Collider>()) ray.except.push_back(owner->id());
    last = physics().cast(ray);
    seen = last.object;
    return last;
}

Hit RayNode::hit() const {
    // `last.object` may point to a deleted collider, so the weak reference replaces it; point and
    // normal remain.
    Hit now = last;
    now.object = seen;
    return now;
}
