// What a small rocket sees ahead: it turns to where a monster is, unless it flies at one already.
#pragma once
#include "engine/physics/RayNode.h"

class RayCastGuide : public RayNode {
    NODE(RayCastGuide, RayNode)
public:
    int guide() const; // -1 left, 1 right, 0 straight on
    static bool canTarget(const Collider* collider);
};
