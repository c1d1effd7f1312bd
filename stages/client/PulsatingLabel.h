// A text that breathes between two colours: it shows that the game has not stopped.
#pragma once
#include "engine/core/CurveForms.h"
#include "engine/ui/Label.h"

class PulsatingLabel : public Label {
    NODE(PulsatingLabel, Label)
public:
    Shared<Gradient> color_gradient;
    double color_value = 0; // a second from 0 to 1, and one back
    bool increasing = true;

    void frame(double dt) override;
};
