// Notes and chords: what the musician knows before it plays.
#pragma once
#include <string>
#include <vector>

// Notes are numbered in half tones; 69 is A4 with 440 Hz.
double noteToHertz(double note);
// "D5", "F#3", "Bb2". Throws when the text is no note.
int parseNote(const std::string& text);
bool isNote(const std::string& text);

// "Dm9", "G/B", "Fmaj7".
struct Chord {
    int root = 0;           // 0 (C) to 11 (B)
    int bass = 0;           // the root, or what stands behind the '/'
    std::vector<int> tones; // half tones above the root, the most important last to go

    static Chord parse(const std::string& text);
};

// The chord as `voices` notes from low to high that lie between the limits and move as little as
// possible from where the voices were.
std::vector<int> leadVoices(const Chord& chord, const std::vector<int>& before, int voices, int low,
                            int high);
// The chord's bass note in the octave that begins at `low`.
int bassNote(const Chord& chord, int low);
