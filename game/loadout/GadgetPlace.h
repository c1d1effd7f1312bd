// In the group "additional-gadget-choice": a place of the loadout that shows one of the gadgets that an
// assignment lets players take along.
#pragma once
#include <string>

struct GadgetPlace {
    virtual ~GadgetPlace() = default;
    std::string gadgetId; // "": none yet
};
