// What helps after a lost run: one of its gadgets stands at the Kolv from the start of the next.
#pragma once
#include "engine/ui/PanelBox.h"

class GadgetOption;

class KeepGadgetPanel : public PanelBox {
    NODE(KeepGadgetPanel, PanelBox)
public:
    void init(bool is_server);                                   // hidden where there is nothing to choose
    GadgetOption* getFirstOption() const { return firstOption; } // for the first focus; none if it is hidden

private:
    void gadgetSelected(GadgetOption* tile);
    void choose(GadgetOption* tile); // none: takes the choice back
    GadgetOption *currentlySelected = nullptr, *firstOption = nullptr;
};
