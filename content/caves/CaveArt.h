// What the pictures of caves have in common: hanging rock and rubble hide their straight edges.
#pragma once
#include "art/Drawing.h"

// Rubble along the foot of a place: stones that have come down, larger ones toward the sides.
void rubble(Drawing& d, int seed, double height = 5);
// Rock that hangs from above, in uneven teeth.
void hangingRock(Drawing& d, int seed, double depth = 7);
