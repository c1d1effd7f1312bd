// Shared drawing code for the pictures of all kinds of Kolvs.
#pragma once
#include "art/Album.h"

using HullPaint = std::function<void(Drawing& d)>;

// Cracks all over the hull. In the game a mask shows them where the hull was hit.
void cracksOf(Drawing& d, const HullPaint& hull);
// The shape of the whole Kolv, over which light runs while the Kolv heals.
void flashOf(Drawing& d, const HullPaint& whole);
// The glowing air below a Kolv that falls through the clouds, with flames on both sides.
void burning(Drawing& d, double t, int ground);
// Closed shutters in front of a window with straight sides. `half`: half of its width; `high`: its height;
// `ground`: the y of its lower edge.
void closeShutters(Drawing& d, double half, double high, int ground);
// Paints a Kolv's still pictures and its fall through the clouds. They all have the same size, with the
// ground line at y = 112.
void paintHull(Album& album, const HullPaint& hull, const HullPaint& hall, const HullPaint& shutters);
