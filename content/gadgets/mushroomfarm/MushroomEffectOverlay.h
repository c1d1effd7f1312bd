// What a player sees who has eaten of the mushrooms: all swims, softly. Each view follows its own player.
#pragma once
#include "engine/ui/ColourRect.h"

class MushroomEffectOverlay : public ColourRect {
    NODE(MushroomEffectOverlay, ColourRect)
public:
    double current_intensity = 0;
    void set_intensity(double goal, double dt); // it takes a second for each step
    void frame(double dt) override;
};
