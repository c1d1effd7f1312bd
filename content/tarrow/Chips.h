// What flies off rock where a tool or a claw touches it.
#pragma once
#include "engine/math/Vec2.h"
#include <string>

class Node2D;
class Particles;

struct Chips {
    Vec2 from;
    double angle = 0, spread = 0; // where to, and how far to either side of it
    double weakest = 0, strongest = 0;
    double size = 1;

    // Below `thrower`, so that one still sees its face.
    void sparks(const Node2D& thrower, int count) const;
    // Of the rock of that cell, which may be gone already.
    void dirt(int count, Vec2i cell, const std::string& type) const;
};

// A blow that would have to be repeated so often to break the tile: less flies off hard rock.
void throwSplinters(const Node2D& thrower, Particles& splinters, Vec2 from, double angle, double hitsNeeded,
                    Vec2i cell, const std::string& type);
