/*
 * Asks for equal width and height, so rows and columns both work.
 */
#include "engine/ui/Separator.h"

REGISTER(Separator, c) {}

Vec2 Separator::contentSize(double) const { return Vec2::ONE * look("thickness").number(); }
void Separator::draw(Canvas& canvas) const { look("line").drawBox(canvas, area()); }
