// The place for a popup in a scene. The scene's node must be called "PopupContainer".
#pragma once
#include "engine/ui/LineBox.h"

class PopupContainer : public RowBox {
    NODE(PopupContainer, RowBox)
public:
    void setPopup(Node* popup);
    Node* getPopup() const { return descendant("*Popup"); } // nullptr if it is empty
    bool hasPopup() const { return getPopup(); }
};
