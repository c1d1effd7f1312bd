// A text that changes between two colours, to show that the game is still running.
#pragma once
#include "engine/core/CurveForms.h"
#include "engine/ui/Label.h"

class PulsatingLabel : public Label {
    NODE(PulsatingLabel, Label)
public:
    Shared<Gradient> colorGradient;
    double colorValue = 0; // goes from 0 to 1 in a second, and back in another
    bool increasing = true;

    void frame(double dt) override;
};
