// A bus mixes sounds on their way to the speaker. It has a volume and effects, and feeds another bus. The
// first one feeds the speaker.
#pragma once
#include "engine/math/Numbers.h"
#include <string>
#include <vector>

// Volumes are in decibels: 0 leaves a sound as it is, -6 halves its amplitude. From -80 down it is silent.
constexpr double SILENCE = -80;
inline double decibels(double share) { return share > 0.0001 ? 20 * std::log10(share) : SILENCE; }
inline double shareOf(double decibels) { return decibels > SILENCE ? std::pow(10, decibels / 20) : 0; }

struct Effect {
    enum class Kind : uint8_t { Amplifier, LowPass, Delay };
    Kind kind = Kind::Amplifier;
    bool on = true;
    double volume = 0;      // decibels; of an amplifier, or of a delay's echoes
    double cutoff = 2000;   // hertz; a low-pass removes what is higher
    double resonance = 0.5; // of a low-pass: from 0 to 1; near 1 it rings at the cutoff
    double time = 0.25;     // seconds until a delay's first echo, up to 1
    double feedback = 0.35; // share of each echo that is heard once more
};

struct Bus {
    std::string name;
    int into = 0; // number of the bus that this one feeds; it must come earlier in the list
    double volume = 0;
    std::vector<Effect> effects{}; // applied in this order
};
