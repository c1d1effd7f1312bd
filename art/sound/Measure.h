// Measures and draws sounds, as nobody listens to them when they are built.
#pragma once
#include "art/sound/Tape.h"
#include <filesystem>
#include <string>

// Loudness as the ear judges it, in decibels. Only parts up to 10 decibels below the loudest 0.2 seconds
// count.
double loudnessOf(const Tape& tape);

struct Measures {
    double seconds, peak, loudness; // `peak` and `loudness` in decibels
    double brightness;              // hertz: the middle of the spectrum
    double offset;                  // distance of the mean sample from zero
    double attack;                  // seconds until the sound reaches 70 % of its peak
    double seam;                    // the jump from its end to its start; a loop with 1 or more clicks
};
Measures measure(const Tape& tape);
// The jump from the end of one sound to the start of another, measured like `seam`.
double seamBetween(const Tape& before, const Tape& after);

// Draws a strip for each sound: time to the right, pitch upward in octaves from 40 Hz to 20 kHz, loudness as
// brightness. Lines mark the note A in each octave: 55, 110, 220 Hz and so on.
void drawSpectra(const std::filesystem::path& png, const std::vector<Tape>& tapes);
