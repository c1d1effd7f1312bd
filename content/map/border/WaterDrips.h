// Water finds its way out of the rock: a drop now and then, which one hears from afar.
#pragma once
#include "engine/scene/Node2D.h"

class WaterDrips : public Node2D {
    NODE(WaterDrips, Node2D)
public:
    void onReady() override;
};
