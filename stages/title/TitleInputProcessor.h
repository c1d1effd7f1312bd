// Cancel in the title's menus: closes what was opened from them last.
#pragma once
#include "systems/input/InputProcessor.h"

class TitleInputProcessor : public InputProcessor {
    NODE(TitleInputProcessor, InputProcessor)
public:
    Signal<> close_panel;
    bool buttonEvent(const InputEvent& event) override;
};
