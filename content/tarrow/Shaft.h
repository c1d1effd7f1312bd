// In the hall straight down means into the mine, from wherever a Tarrow is.
#pragma once
#include "engine/math/Vec2.h"

class Tarrow;

Vec2 leadToShaft(const Tarrow& tarrow, Vec2 way);
