// Digs through everything that its Tarrow flies at. Cheats give it to them.
#pragma once
#include "engine/scene/Node2D.h"

class DebugAutoDestructionArea : public Node2D {
    NODE(DebugAutoDestructionArea, Node2D)
public:
    double radius = 16;
    void physicsStep(double dt) override;
};
