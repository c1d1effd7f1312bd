/*
 * Turns the needle in each frame by the share dt of the angle that is left, so it slows down near
 * goalDir.
 */
#include "content/gadgets/prospectionmeter/CompassNeedle.h"

REGISTER(CompassNeedle, c) { c.field("goalDir", &CompassNeedle::goalDir); }

void CompassNeedle::frame(double dt) { setRotation(rotation() + (goalDir - rotation()) * dt); }
