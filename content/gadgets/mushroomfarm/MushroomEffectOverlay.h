// What a player sees who has eaten of the mushrooms.
#pragma once
#include "engine/ui/ColourRect.h"

class MushroomEffectOverlay : public ColourRect {
    NODE(MushroomEffectOverlay, ColourRect)
public:
    void set_intensity(double) {} // the farm that grows them comes later
};
