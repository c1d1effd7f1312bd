// Turns recipes into sound.
#pragma once
#include "art/sound/Recipe.h"
#include "art/sound/Tape.h"

struct Note {
    double pitch = 69; // half tones, see Harmony.h
    double force = 1;  // 0 to 1: softer is also darker
    double length = 0; // seconds until the key is released; layers without sustain ring out all the same
    double pan = 0;
    double shift = 0; // half tones by which the whole sound, with its filters, is raised
};

// Reads the instruments and makes them equally loud, each measured at its own `note`.
Instruments readInstruments(const YAML::Node& node);
// Plays one note of an instrument onto the tape, `at` seconds from its start.
void play(const Recipe& instrument, const Note& note, Tape& tape, double at, Chance& chance);
// Makes the finished sound of a recipe, with layers, effects and loudness. `take` is 0 for its first file.
Tape make(const Recipe& recipe, const Instruments& instruments, int take);
