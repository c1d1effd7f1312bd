// Shows the frames per second; F3 switches it on and off.
#pragma once
#include "engine/ui/Label.h"

class FpsLabel : public Label {
    NODE(FpsLabel, Label)
public:
    void frame(double dt) override;
};
