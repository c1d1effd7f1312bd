// Holds one popup in the place that a scene has for it: its descendant "PopupContainer".
#pragma once
#include "engine/ui/LineBox.h"

class PopupContainer : public RowBox {
    NODE(PopupContainer, RowBox)
public:
    void setPopup(Node* popup);
    Node* getPopup() const { return descendant("*Popup"); } // none if it is empty
    bool hasPopup() const { return getPopup(); }
};
