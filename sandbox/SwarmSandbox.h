// A swarm whose goal one moves with the arrows.
#pragma once
#include "engine/scene/Node2D.h"

class SwarmSandbox : public Node2D {
    NODE(SwarmSandbox, Node2D)
public:
    void frame(double dt) override;
};
