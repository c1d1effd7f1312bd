// A plain rectangle. With a material it makes fades, overlays and effects on the whole picture.
#pragma once
#include "engine/ui/Control.h"

class ColourRect : public Control {
    NODE(ColourRect, Control)
public:
    Colour colour;
    void draw(Canvas& canvas) const override;
};
