// Helps players to find the shaft: a Tarrow in the Kolv's hall that is steered straight down flies to it.
#pragma once
#include "engine/math/Vec2.h"

class Tarrow;

// `way` is where the player steers. Returns it unchanged, or turned toward the shaft.
Vec2 leadToShaft(const Tarrow& tarrow, Vec2 way);
