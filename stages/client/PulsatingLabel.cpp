/*
 * Moves a value to and fro by frame time and colours the text from the gradient at that point;
 * without a gradient the look isn't touched.
 */
#include "stages/client/PulsatingLabel.h"
#include <algorithm>

REGISTER(PulsatingLabel, c) { c.field("color_gradient", &PulsatingLabel::colorGradient); }

void PulsatingLabel::frame(double dt) {
    colorValue = std::clamp(colorValue + (increasing ? dt : -dt), 0.0, 1.0);
    if (colorValue <= 0) increasing = true;
    if (colorValue >= 1) increasing = false;
    if (colorGradient) setLook("colour", Value(colorGradient->at(colorValue)));
}
