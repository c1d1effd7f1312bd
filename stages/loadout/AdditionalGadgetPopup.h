// Fills one of the free places that an assignment has for gadgets.
#pragma once
#include "engine/ui/Control.h"

class AdditionalGadgetPopup : public Control {
    NODE(AdditionalGadgetPopup, Control)
public:
    int place = 0;                // before it comes into the tree
    Signal<std::string> selected; // "": none

    void onReady() override;

private:
    void addRow(const std::string& id, bool isAvailable);
};
