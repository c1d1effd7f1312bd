// The area under every drop that shredders, drop points and grabbers meet.
#pragma once
#include "engine/physics/Area.h"

class Drop;

class DropEnterTrigger : public Area {
    NODE(DropEnterTrigger, Area)
public:
    Drop* getDeliverableDrop(std::string_view type) const; // none if it is another, or on its way already
    bool canBeDelivered() const;
};
