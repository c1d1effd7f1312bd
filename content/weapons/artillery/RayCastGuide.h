// The rays with which a small rocket looks for monsters. They tell it where to turn, unless it already flies
// toward one.
#pragma once
#include "engine/physics/RayNode.h"

class RayCastGuide : public RayNode {
    NODE(RayCastGuide, RayNode)
public:
    int guide() const; // direction: -1 left, 1 right, 0 straight on
    static bool canTarget(const Collider* collider);
};
