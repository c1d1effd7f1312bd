// Drops of water that fall from the rock now and then, and can be heard nearby.
#pragma once
#include "engine/scene/Node2D.h"

class WaterDrips : public Node2D {
    NODE(WaterDrips, Node2D)
public:
    void onReady() override;
};
