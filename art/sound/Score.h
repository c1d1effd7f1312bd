// Music is a score: chords, and parts that play them. It stands in *.music.yaml:
//
//   tempo: 84                        # beats a minute
//   beats: 4                         # in a bar; 4 if left out
//   room: {decay: 3.5, level: -8}    # reverberation
//   sections:
//     # `|` ends a bar; `force` is the loudness at the section's start and end
//     dawn: {chords: "Dm9 | G/B | Fmaj7 C", force: [0.5, 0.8]}
//   parts:
//     pad:
//       instrument: glass            # from Instruments.yaml
//       step: 4                      # length of a word, in beats; 1 if left out
//       range: [C3, C5]              # lowest and highest note of its chords
//       voices: 4                    # notes in a chord; 4 if left out
//       far: 0.6                     # distance from the listener: 0 close by, 1 at the back of the room
//       plays: {dawn: "c"}           # a line for each section in which it is heard
//   pieces:
//     m_intro_loop_tarrow1:
//       play: [dawn, day, dawn]
//       loop: true
//       intro: {m_intro_tarrow1: [dawn]}   # another piece, which goes over into the loop without a gap
//
// A line consists of words, one for each step. It is repeated until its section ends:
//   D5  D4+A4   a note; several notes at once
//   1 2 3       a note of the chord, counted from the lowest; after the highest it goes on an octave higher
//   c  b  x     the whole chord; its bass note; the instrument's own note
//   -  _        silence; the notes before go on
//   |           the end of a bar: only allowed where a bar does end
// After a word, `:3` makes it three steps long, `!` louder and `?` softer.
//
// A part may also have: level (decibels), pan, strum (seconds between the notes of a chord), loose (seconds
// by which notes may be early or late), echo (as in Recipe.h, but its time is in beats).
// A piece may also have: parts (only these are heard), cast ({part: instrument}, so that one score has many
// moods), loudness, also (further names).
#pragma once
#include "art/sound/Synth.h"

struct Piece {
    std::string name;
    Tape tape;
    bool loop;
    std::string into; // name of the loop that follows
    std::vector<std::string> also;
};
// Plays the piece with the given name, and the intros that lead into it.
std::vector<Piece> perform(const YAML::Node& score, const std::string& name, const Instruments& instruments);

// Plays the `notes` of a layer with its instrument.
void playPhrase(const Layer& layer, const Instruments& instruments, double shift, Tape& tape, Chance& chance);
