// The keys of a popup whose text is longer than its window: the right stick and the page keys move it.
//   keys->scrollTarget = popup->descendant<ScrollBox>("ScrollContainer");
#pragma once
#include "systems/input/PopupInput.h"

class ScrollBox;

class ControllerScrollInputProcessor : public PopupInput {
    NODE(ControllerScrollInputProcessor, PopupInput)
public:
    Weak<ScrollBox> scrollTarget; // none: nothing scrolls
    void setAxis(double value);   // -1 to 1, down is positive

    void notLeaf() override { axis = 0; }
    void clearInput() override { axis = 0; }
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent& event) override;
    void frame(double dt) override;

private:
    double axis = 0;
};
