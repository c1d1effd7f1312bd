// An area that players can't reach. It removes all that falls into it; ore and finds count as delivered.
#pragma once
#include "engine/physics/Area.h"

class DropDeleter : public Area {
    NODE(DropDeleter, Area)
public:
    void onBuilt() override;
};
