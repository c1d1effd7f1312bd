// The view of a player who has eaten mushrooms: everything sways softly. Each view follows its own player.
#pragma once
#include "engine/ui/ColourRect.h"

class MushroomEffectOverlay : public ColourRect {
    NODE(MushroomEffectOverlay, ColourRect)
public:
    double currentIntensity = 0;
    void setIntensity(double goal, double dt); // approaches the goal by 1 a second
    void frame(double dt) override;
};
