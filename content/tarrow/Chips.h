// Chips that fly off rock when a tool or a claw hits it.
#pragma once
#include "engine/math/Vec2.h"
#include <string>

class Node2D;
class Particles;

struct Chips {
    Vec2 from;
    double angle = 0, spread = 0; // direction, and the largest angle to either side of it
    double weakest = 0, strongest = 0;
    double size = 1;

    // Throws sparks, drawn behind `thrower`, so that they don't hide its face.
    void sparks(const Node2D& thrower, int count) const;
    // Throws chips in the colours of the cell's rock. The tile may already be gone.
    void dirt(int count, Vec2i cell, const std::string& type) const;
};

// Throws splinters. The more blows the tile needs to break, the fewer fly off.
void throwSplinters(const Node2D& thrower, Particles& splinters, Vec2 from, double angle, double hitsNeeded,
                    Vec2i cell, const std::string& type);
