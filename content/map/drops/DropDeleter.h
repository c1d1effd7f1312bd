// An area at the edges of a stage: drops that fall into it are delivered or removed.
#pragma once
#include "engine/physics/Area.h"

class DropDeleter : public Area {
    NODE(DropDeleter, Area)
public:
    void onBuilt() override;
};
