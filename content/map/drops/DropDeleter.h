// An area at the edges of a stage: what falls in is delivered or gone.
#pragma once
#include "engine/physics/Area.h"

class DropDeleter : public Area {
    NODE(DropDeleter, Area)
public:
    void onBuilt() override;
};
