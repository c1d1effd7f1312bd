#include "engine/ui/ColourRect.h"
#include "engine/render/Canvas.h"

REGISTER(ColourRect, c) { c.field("colour", &ColourRect::colour); }

// The corners have texture coordinates from 0 to 1, so that a shader knows where in the area a pixel is.
void ColourRect::draw(Canvas& canvas) const { canvas.rect(area(), colour); }
