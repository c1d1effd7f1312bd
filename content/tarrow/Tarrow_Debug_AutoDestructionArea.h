// For developers: breaks all rock around the Tarrow, so that it can move quickly.
#pragma once
#include "engine/physics/Area.h"

class Tarrow_Debug_AutoDestructionArea : public Area {
    NODE(Tarrow_Debug_AutoDestructionArea, Area)
public:
    void onBuilt() override;
    void frame(double dt) override;
};
