#include "stages/client/PulsatingLabel.h"
#include <algorithm>

REGISTER(PulsatingLabel, c) { c.field("color_gradient", &PulsatingLabel::color_gradient); }

void PulsatingLabel::frame(double dt) {
    color_value = std::clamp(color_value + (increasing ? dt : -dt), 0.0, 1.0);
    if (color_value <= 0) increasing = true;
    if (color_value >= 1) increasing = false;
    if (color_gradient) setLook("colour", Value(color_gradient->at(color_value)));
}
