// What a player sees who has eaten of the mushrooms.
#pragma once
#include "content/view/WorldCanvas.h"
#include "engine/ui/ColourRect.h"

class MushroomEffectOverlay : public ColourRect, public ScreenEffect {
    NODE(MushroomEffectOverlay, ColourRect)
public:
    void set_intensity(double) override {} // the farm that grows them comes later
};
