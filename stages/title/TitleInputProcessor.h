// Handles "cancel" in the title: closes the open menu.
#pragma once
#include "systems/input/InputProcessor.h"

class TitleInputProcessor : public InputProcessor {
    NODE(TitleInputProcessor, InputProcessor)
public:
    Signal<> closePanel;
    bool buttonEvent(const InputEvent& event) override;
};
