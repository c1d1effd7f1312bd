// A container for one popup. It must contain a node called "PopupContainer", to which the popup is added.
#pragma once
#include "engine/ui/LineBox.h"

class PopupContainer : public RowBox {
    NODE(PopupContainer, RowBox)
public:
    void setPopup(Node* popup);
    Node* getPopup() const { return descendant("*Popup"); } // nullptr if there is no popup
    bool hasPopup() const { return getPopup(); }
};
