// Lets a player choose a gadget to bring to an assignment.
#pragma once
#include "engine/ui/Control.h"

class AdditionalGadgetPopup : public Control {
    NODE(AdditionalGadgetPopup, Control)
public:
    // Which of the assignment's free gadgets is chosen, from 0; must be set before the popup enters the tree.
    int place = 0;
    Signal<std::string> selected; // "": no gadget

    void onReady() override;

private:
    void addRow(const std::string& id, bool isAvailable);
};
