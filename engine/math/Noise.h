// Smooth random noise between -1 and 1, the same on every machine.
#pragma once
#include <cstdint>

struct Noise {
    uint64_t seed = 0;
    double frequency = 0.01; // about so many hills in one unit of length
    int octaves = 1;         // number of layers; each is finer than the one before:
    double lacunarity = 2;   // by this factor
    double gain = 0.5;       // the height of each layer, as a share of the one before

    double at(double x, double y) const;
    double at(double x) const { return at(x, 0); }
};
