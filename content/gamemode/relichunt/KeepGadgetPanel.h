// Lets a player keep one gadget of a lost run: the Kolv has it from the start of the next run.
#pragma once
#include "engine/ui/PanelBox.h"
#include "gui/buttons/ReadingTime.h"

class GadgetOption;

class KeepGadgetPanel : public PanelBox {
    NODE(KeepGadgetPanel, PanelBox)
public:
    Signal<> chosen;          // another gadget, or none
    void init(bool isServer); // hides the panel if there is nothing to choose
    GadgetOption* getFirstOption() const { return firstOption; } // gets the first focus; nullptr: none

private:
    void gadgetSelected(GadgetOption* tile);
    void choose(GadgetOption* tile); // nullptr: withdraws the choice
    ReadingTime reading;             // before its end, a press doesn't withdraw the choice
    GadgetOption *currentlySelected = nullptr, *firstOption = nullptr;
};
