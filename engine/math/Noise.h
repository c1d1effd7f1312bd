// Smooth random hills between -1 and 1, the same on every machine. Plain data: copy one to seed it anew.
#pragma once
#include <cstdint>

struct Noise {
    uint64_t seed = 0;
    double frequency = 0.01; // hills a unit, roughly
    int octaves = 1;         // layers of ever finer hills ...
    double lacunarity = 2;   // ... each so many times finer ...
    double gain = 0.5;       // ... and so much lower than the one before

    double at(double x, double y) const;
    double at(double x) const { return at(x, 0); }
};
