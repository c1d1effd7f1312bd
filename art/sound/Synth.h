// Turns recipes into sound.
#pragma once
#include "art/sound/Recipe.h"
#include "art/sound/Tape.h"

struct Note {
    double pitch = 69; // half tones, see Harmony.h
    double force = 1;  // 0 to 1: softer is also darker
    double length = 0; // seconds until it is let go; what has no sustain rings out all the same
    double pan = 0;
    double shift = 0; // half tones by which all of it, filters too, lies higher
};

// Reads the orchestra and brings all to one loudness, each measured at its own `note`.
Instruments readInstruments(const YAML::Node& node);
// Plays one note of an instrument onto the tape, `at` seconds from its start.
void play(const Recipe& instrument, const Note& note, Tape& tape, double at, Chance& chance);
// The whole sound of a recipe: layers, effects, loudness.
Tape make(const Recipe& recipe, const Instruments& instruments, int take);
