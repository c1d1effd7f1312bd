// Ability of a panel in the hall that shows a gadget which players bring to an assignment. The panel must be
// in the group "additional-gadget-choice".
#pragma once
#include <string>

struct GadgetPlace {
    virtual ~GadgetPlace() = default;
    std::string gadgetId; // "": not chosen yet
};
