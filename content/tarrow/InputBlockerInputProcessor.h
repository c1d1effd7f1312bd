// Takes every input event, so that older input processors get none.
#pragma once
#include "systems/input/InputProcessor.h"

class InputBlockerInputProcessor : public InputProcessor {
    NODE(InputBlockerInputProcessor, InputProcessor)
public:
    bool handle(const InputEvent&) override { return true; }
};
