// For developers in a hurry: the Tarrow goes through rock as through butter.
#pragma once
#include "engine/physics/Area.h"

class Tarrow_Debug_AutoDestructionArea : public Area {
    NODE(Tarrow_Debug_AutoDestructionArea, Area)
public:
    void onBuilt() override;
    void frame(double dt) override;
};
