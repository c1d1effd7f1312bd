// A place in the hall that shows a gadget which players bring to an assignment. Needs the group
// "additional-gadget-choice".
#pragma once
#include <string>

struct GadgetPlace {
    virtual ~GadgetPlace() = default;
    std::string gadgetId; // "": not chosen yet
};
