// Easing functions for tweens: they lead from 0 to 1, mostly with a soft start or end.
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

// `shape` above 1 starts slowly, between 0 and 1 fast; below -1 it is slow at both ends; 0 always gives 0.
double ease(double share, double shape);
