// Each drop has this area as a child. Shredders, drop points and grabbers notice a drop by it.
#pragma once
#include "engine/physics/Area.h"

class Drop;

class DropEnterTrigger : public Area {
    NODE(DropEnterTrigger, Area)
public:
    // The drop to which this area belongs. None if it has another type, or is already on its way to a taker.
    Drop* getDeliverableDrop(std::string_view type) const;
    bool canBeDelivered() const;
};
