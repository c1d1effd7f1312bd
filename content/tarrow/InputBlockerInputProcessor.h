// Uses up every input event, so that input processors that started earlier get none.
#pragma once
#include "systems/input/InputProcessor.h"

class InputBlockerInputProcessor : public InputProcessor {
    NODE(InputBlockerInputProcessor, InputProcessor)
public:
    bool handle(const InputEvent&) override { return true; }
};
