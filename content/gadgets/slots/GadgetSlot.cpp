/*
 * Shows the 2D children named in the given slots and hides the other ones.
 */
#include "content/gadgets/slots/GadgetSlot.h"

REGISTER(GadgetSlot, c) {}

void GadgetSlot::setSlots(const Ids& slots) {
    for (auto& mark : children())
        if (Node2D* shown = mark->as2D()) shown->setVisible(holds(slots, mark->name()));
}
