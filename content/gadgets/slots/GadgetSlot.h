// Shows in a small picture where on a Kolv a gadget would be placed. Its children have the names of the
// slots.
#pragma once
#include "engine/render/Sprite.h"
#include "systems/data/Upgrade.h"

class GadgetSlot : public Sprite {
    NODE(GadgetSlot, Sprite)
public:
    void setSlots(const Ids& slots);
};
