// Nobody listens to the sounds when they are made, so they are measured and drawn.
#pragma once
#include "art/sound/Tape.h"
#include <filesystem>
#include <string>

// How loud the loud part is to the ear, in decibels: what lies up to 10 below its loudest 0.2 seconds counts.
double loudnessOf(const Tape& tape);

struct Measures {
    double seconds, peak, loudness; // decibels
    double brightness;              // hertz: the middle of its spectrum
    double offset;                  // of its mean from zero
    double attack;                  // seconds until it has come near its loudest
    double seam;                    // how sharply it bends from end to start: from 1 on one hears a click
};
Measures measure(const Tape& tape);
// The same jump from the end of one sound to the start of another.
double seamBetween(const Tape& before, const Tape& after);

// One strip a sound: time to the right, pitch upward in octaves from 40 Hz to 20 kHz, loudness as light.
// A line marks each A: 55, 110, 220 Hz and on.
void drawSpectra(const std::filesystem::path& png, const std::vector<Tape>& tapes);
