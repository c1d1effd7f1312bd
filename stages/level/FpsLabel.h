// How many pictures the screen shows in a second; F3 brings it up.
#pragma once
#include "engine/ui/Label.h"

class FpsLabel : public Label {
    NODE(FpsLabel, Label)
public:
    void frame(double dt) override;
};
