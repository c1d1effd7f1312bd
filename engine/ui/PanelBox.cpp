/*
 * Both methods ask the same look, so background and padding match.
 */
#include "engine/ui/PanelBox.h"

REGISTER(PanelBox, c) {}

void PanelBox::draw(Canvas& canvas) const { look("panel").drawBox(canvas, area()); }
Sides PanelBox::usualPadding() const { return look("panel").padding(); }
