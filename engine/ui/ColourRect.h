// A plain area, or what its material makes of it: fades, overlays, effects on the whole picture.
#pragma once
#include "engine/ui/Control.h"

class ColourRect : public Control {
    NODE(ColourRect, Control)
public:
    Colour colour;
    void draw(Canvas& canvas) const override;
};
