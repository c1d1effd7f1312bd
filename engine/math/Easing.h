// Named ways from 0 to 1, for tweens.
#pragma once
#include <cstdint>

enum class Easing : uint8_t {
    Linear,
    Sine,
    Quad,
    Cubic,
    Quart,
    Quint,
    Expo,
    Circular,
    Elastic,
    Back,
    Bounce
};
enum class Way : uint8_t { In, Out, InOut, OutIn };

double eased(double share, Easing easing, Way way = Way::InOut);

// One number for the whole shape: above 1 it starts slowly, below 1 fast, negative ones do both; 0 gives 0.
double ease(double share, double shape);
