// Scrolls the long text of a popup with the right stick and the page keys.
//   keys->scrollTarget = popup->descendant<ScrollBox>("ScrollContainer");
#pragma once
#include "systems/input/PopupInput.h"

class ScrollBox;

class ControllerScrollInputProcessor : public PopupInput {
    NODE(ControllerScrollInputProcessor, PopupInput)
public:
    Weak<ScrollBox> scrollTarget; // empty: nothing scrolls
    void setAxis(double value);   // -1 to 1; positive scrolls down

    void notLeaf() override { axis = 0; }
    void clearInput() override { axis = 0; }
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent& event) override;
    void frame(double dt) override;

private:
    double axis = 0;
};
