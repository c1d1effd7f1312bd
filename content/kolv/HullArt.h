// What the pictures of every kind of Kolv have in common.
#pragma once
#include "art/Album.h"

using HullPaint = std::function<void(Drawing& d)>;

// What a blow leaves, all over the hull; code shows the places that were hit.
void cracksOf(Drawing& d, const HullPaint& hull);
// The mask that a healing light runs over.
void flashOf(Drawing& d, const HullPaint& whole);
// The air aglow below a Kolv that falls through the clouds, and what streams off on both sides.
void burning(Drawing& d, double t, int ground);
// Rolled down before a window with straight sides.
void closeShutters(Drawing& d, double half, double high, int ground);
// A kind's still pictures, and how it falls through the clouds. They share one frame, whose ground line is at 112.
void paintHull(Album& album, const HullPaint& hull, const HullPaint& hall, const HullPaint& shutters);
