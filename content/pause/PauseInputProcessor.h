// Takes all keys, sticks and mouse events of every player at this machine while the pause menu is open.
#pragma once
#include "systems/input/PopupInput.h"

class PauseMenu;

class PauseInputProcessor : public PopupInput {
    NODE(PauseInputProcessor, PopupInput)
public:
    // The menu closes when the returned processor ends. The stage adds the menu to its canvas and integrates
    // the processor.
    static PauseInputProcessor* makeFor(PauseMenu* menu, int deviceId);
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent&) override { return true; }
    bool mouseMove(const InputEvent&) override { return true; }
};
