// What the pictures of every kind of Kolv have in common.
#pragma once
#include "art/Drawing.h"

using HullPaint = std::function<void(Drawing& d)>;

// What a blow leaves, all over the hull; code shows the places that were hit.
void cracksOf(Drawing& d, const HullPaint& hull);
// The mask that a healing light runs over.
void flashOf(Drawing& d, const HullPaint& whole);
// The air aglow below a Kolv that falls through the clouds, and what streams off on both sides.
void burning(Drawing& d, double t, int ground);
