// Smooth random noise between -1 and 1, the same on every machine.
#pragma once
#include <cstdint>

struct Noise {
    uint64_t seed = 0;
    double frequency = 0.01; // roughly the number of hills in one unit of length
    int octaves = 1;         // number of layers
    double lacunarity = 2;   // how much finer each layer is than the one before
    double gain = 0.5;       // height of each layer, as a share of the one before

    double at(double x, double y) const;
    double at(double x) const { return at(x, 0); }
};
