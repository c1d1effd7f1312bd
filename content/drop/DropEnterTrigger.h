// Each drop has this area as a child. Shredders and other takers notice the drop when it enters their own
// area.
#pragma once
#include "engine/physics/Area.h"

class Drop;

class DropEnterTrigger : public Area {
    NODE(DropEnterTrigger, Area)
public:
    // The drop to which this area belongs. None if that is of another type, absorbed, or already on its way
    // to a taker.
    Drop* getDeliverableDrop(std::string_view type) const;
    bool canBeDelivered() const;
};
