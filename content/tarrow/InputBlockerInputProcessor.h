// Takes every event: nothing reaches those that stood there before it.
#pragma once
#include "systems/input/InputProcessor.h"

class InputBlockerInputProcessor : public InputProcessor {
    NODE(InputBlockerInputProcessor, InputProcessor)
public:
    bool handle(const InputEvent&) override { return true; }
};
