// For developers: shows the names of the connected pads.
#pragma once
#include "engine/ui/Label.h"

class GamepadLabel : public Label {
    NODE(GamepadLabel, Label)
public:
    void frame(double dt) override;
};
