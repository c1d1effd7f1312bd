// For developers: which pads are connected, as they name themselves.
#pragma once
#include "engine/ui/Label.h"

class GamepadLabel : public Label {
    NODE(GamepadLabel, Label)
public:
    void frame(double dt) override;
};
