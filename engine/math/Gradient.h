// A colour that changes smoothly over a range from 0 to 1, from stop to stop.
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
