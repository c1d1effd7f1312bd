// Slime that bursts out of something alive: drops fly up and splash on the ground.
//   SlimeBurst{.drops = 7, .light = 4, .slowest = 70, .fastest = 120}.at(parent(), position());
// Its dice are its own, so the run draws the same numbers with reduced particles, which spare it.
#pragma once
#include "engine/math/Vec2.h"

class Node;

struct SlimeBurst {
    int drops = 1, light = 0;           // so many of them are of the light kind
    double from = -0.7, to = 0.7;       // the lean of their flight: radians from straight up
    double slowest = 70, fastest = 180; // pixels a second
    double spread = 0;                  // of their start
    double ground = 2;                  // the height at which they splash
    void at(Node* parent, Vec2 place) const;
};
