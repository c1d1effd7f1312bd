// What sounds run through on their way out: each bus has a volume and effects and feeds another.
#pragma once
#include "engine/math/Numbers.h"
#include <string>
#include <vector>

// Levels are told in decibels: 0 leaves a sound as it is, 6 less is half as high. From -80 down it is silent.
constexpr double SILENCE = -80;
inline double decibels(double share) { return share > 0.0001 ? 20 * std::log10(share) : SILENCE; }
inline double shareOf(double decibels) { return decibels > SILENCE ? std::pow(10, decibels / 20) : 0; }

struct Effect {
    enum class Kind : uint8_t { Amplifier, LowPass, Delay };
    Kind kind = Kind::Amplifier;
    bool on = true;
    double volume = 0;      // of the amplifier, or of a delay's echoes
    double cutoff = 2000;   // of the low-pass, hertz
    double resonance = 0.5; // around its cut-off: 0 none, near 1 it rings
    double time = 0.25;     // of the delay, up to a second
    double feedback = 0.35; // how much of an echo comes again
};

struct Bus {
    std::string name;
    int into = 0; // the number of a bus before it
    double volume = 0;
    std::vector<Effect> effects{}; // in order
};
