// The keys while the pause menu is open: it has them all, and cancel closes it.
#pragma once
#include "systems/input/InputProcessor.h"

class PauseMenu;

class PauseInputProcessor : public InputProcessor {
    NODE(PauseInputProcessor, InputProcessor)
public:
    PauseInputProcessor() { globalInput = true; }
    Weak<PauseMenu> menu;
    void handleStart() override;
    void handleStop() override;
    bool buttonEvent(const InputEvent& event) override;
};
