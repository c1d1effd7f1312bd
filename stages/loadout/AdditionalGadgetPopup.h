// Lets a player choose a gadget to bring to an assignment.
#pragma once
#include "engine/ui/Control.h"

class AdditionalGadgetPopup : public Control {
    NODE(AdditionalGadgetPopup, Control)
public:
    int place = 0; // which of the free places is filled; must be set before the popup enters the tree
    Signal<std::string> selected; // "": no gadget

    void onReady() override;

private:
    void addRow(const std::string& id, bool isAvailable);
};
