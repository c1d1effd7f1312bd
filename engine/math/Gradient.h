// Colours along 0 to 1. The stops are there to be read and changed; a recoloured one is a copy.
#pragma once
#include "engine/math/Colour.h"
#include <vector>

struct Gradient {
    struct Stop {
        double at = 0;
        Colour colour;
        bool operator==(const Stop&) const = default;
    };
    std::vector<Stop> stops; // in any order

    Colour at(double share) const; // white without stops
    bool operator==(const Gradient&) const = default;
};
