// Slime that bursts out of something alive: drops fly up and splash on the ground.
//   SlimeBurst{.drops = 7, .light = 4, .slowest = 70, .fastest = 120}.at(parent(), position());
// The burst uses random numbers of its own, so that the run is the same for players who have reduced
// particles.
#pragma once
#include "engine/math/Vec2.h"

class Node;

struct SlimeBurst {
    int drops = 1, light = 0;           // light: how many of the drops have the light colour
    double from = -0.7, to = 0.7;       // the range of flight angles, in radians from straight up
    double slowest = 70, fastest = 180; // pixels a second
    double spread = 0;                  // drops start on a circle with this radius, in pixels
    double ground = 2;                  // the y in the parent's coordinates at which drops splash
    void at(Node* parent, Vec2 place) const;
};
