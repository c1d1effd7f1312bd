// Music is a score: chords, and parts that play them. It stands in *.music.yaml:
//
//   tempo: 84                        # beats a minute; beats: in a bar (4)
//   room: {decay: 3.5, level: -8}    # the hall; `far` says how far back in it a part stands
//   sections:
//     dawn: {chords: "Dm9 | G/B | Fmaj7 C", force: [0.5, 0.8]}   # a bar each; force moves from soft to loud
//   parts:
//     pad:
//       instrument: glass            # from Instruments.yaml
//       step: 4                      # beats that a word lasts (1)
//       range: [C3, C5]              # where its chords lie; voices: how many notes they have (4)
//       far: 0.6                     # 0 beside you, 1 at the back of the hall
//       plays: {dawn: "c"}           # a line for each section in which it is heard
//   pieces:
//     m_intro_loop_tarrow1:
//       play: [dawn, day, dawn]
//       loop: true
//       intro: {m_intro_tarrow1: [dawn]}   # a piece of its own that runs into the loop without a seam
//
// A line has one word a step and begins anew until its section ends:
//   D5  D4+A4   that note, those notes
//   1 2 3       a voice of the chord counted from below; past the highest it goes on an octave up
//   c  b  x     the whole chord, its bass note, the instrument's own note
//   -  _        silence, what sounds goes on
//   |           a bar line; it has to stand where a bar ends
// Behind a word: :3 lasts three steps, ! louder, ? softer.
//
// A part may also have: level (decibels), pan, strum (seconds between the notes of a chord), loose (seconds
// by which it is early or late), echo (as in Recipe.h, its time in beats).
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
// Plays the piece of that name, and the intros that lead into it.
std::vector<Piece> perform(const YAML::Node& score, const std::string& name, const Instruments& instruments);

// Plays the `notes` of a layer with its instrument.
void playPhrase(const Layer& layer, const Instruments& instruments, double shift, Tape& tape, Chance& chance);
