// The area under every drop that shredders, drop points and grabbers meet.
#pragma once
#include "engine/physics/Area.h"

class Drop;

class DropEnterTrigger : public Area {
    NODE(DropEnterTrigger, Area)
public:
    // None if the drop has another type or is already on its way.
    Drop* getDeliverableDrop(std::string_view type) const;
    bool canBeDelivered() const;
};
