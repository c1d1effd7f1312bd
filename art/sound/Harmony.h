// Reads the names of notes and chords, and finds the notes that play them.
#pragma once
#include <string>
#include <vector>

// Notes are numbered in half tones; 69 is A4 with 440 Hz.
double noteToHertz(double note);
// Reads the name of a note, such as "D5", "F#3" or "Bb2". Throws if the text isn't the name of a note.
int parseNote(const std::string& text);
bool isNote(const std::string& text);

// A chord, written as "Dm9", "G/B" or "Fmaj7".
struct Chord {
    int root = 0;           // 0 (C) to 11 (B)
    int bass = 0;           // the lowest tone: the root, or the one behind the '/'
    std::vector<int> tones; // half tones above the root, the most important first

    static Chord parse(const std::string& text);
};

// The chord as `voices` notes from low to high. They lie between the limits if possible, and move as little
// as possible from the notes in `before`.
std::vector<int> leadVoices(const Chord& chord, const std::vector<int>& before, int voices, int low,
                            int high);
// The chord's bass note in the octave that begins at `low`.
int bassNote(const Chord& chord, int low);
