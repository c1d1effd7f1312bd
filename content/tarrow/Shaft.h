// Leads a Tarrow in the Kolv's hall to the shaft when its player steers straight down.
#pragma once
#include "engine/math/Vec2.h"

class Tarrow;

Vec2 leadToShaft(const Tarrow& tarrow, Vec2 way);
