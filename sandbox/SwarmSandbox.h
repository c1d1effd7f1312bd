// A swarm that follows a goal, which the arrow keys move.
#pragma once
#include "engine/scene/Node2D.h"

class SwarmSandbox : public Node2D {
    NODE(SwarmSandbox, Node2D)
public:
    void frame(double dt) override;
};
