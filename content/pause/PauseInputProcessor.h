// The keys while the pause menu is open: it has them all, and what sticks and the mouse do beside.
#pragma once
#include "systems/input/PopupInput.h"

class PauseMenu;

class PauseInputProcessor : public PopupInput {
    NODE(PauseInputProcessor, PopupInput)
public:
    // Bound to a menu, which goes with it. The stage puts the menu on its canvas and integrates the keys.
    static PauseInputProcessor* makeFor(PauseMenu* menu, int deviceId);
    bool buttonEvent(const InputEvent& event) override;
    bool stick_move(const InputEvent&) override { return true; }
    bool mouse_move(const InputEvent&) override { return true; }
};
