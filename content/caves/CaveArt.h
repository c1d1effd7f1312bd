// What the pictures of caves have in common: hanging rock and rubble hide their straight edges.
#pragma once
#include "art/Drawing.h"

// Fallen stones along the lower edge of the picture, larger ones toward the sides.
void rubble(Drawing& d, int seed, double height = 5);
// Rock that hangs from the upper edge of the picture, in uneven teeth.
void hangingRock(Drawing& d, int seed, double depth = 7);
