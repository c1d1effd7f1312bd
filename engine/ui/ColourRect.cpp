#include "engine/ui/ColourRect.h"
#include "engine/render/Canvas.h"

REGISTER(ColourRect, c) { c.field("colour", &ColourRect::colour); }

// With corners of its own, so that a shader has places in the area from 0 to 1.
void ColourRect::draw(Canvas& canvas) const { canvas.rect(area(), colour); }
