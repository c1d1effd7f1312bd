/*
 * Fills a square of 20000 units around the origin, unless the colour is fully transparent.
 */
#include "game/stage/ScreenOverlay.h"
#include "engine/render/Canvas.h"

REGISTER(ScreenOverlay, c) { c.field("colour", &ScreenOverlay::colour); }

void ScreenOverlay::draw(Canvas& canvas) const {
    if (colour.a > 0) canvas.rect({-10000, -10000, 20000, 20000}, colour);
}
