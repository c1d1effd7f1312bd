/*
 * Reads the names of notes and chords and chooses the notes that play them. Notes are MIDI
 * numbers, where 69 is the A of 440 hertz, and a pitch class is a note without its octave, 0 for C
 * to 11 for B. `Chord::parse` yields a root, a bass and tones above the root; `leadVoices` and
 * `bassNote` then place them in a range.
 */
#include "art/sound/Harmony.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

namespace {
// The tones of each kind of chord, in half tones above the root. The most important come first: if there are
// few voices, the last ones are left out.
const std::map<std::string, std::vector<int>> KINDS = {
    {"", {0, 4, 7}},
    {"m", {0, 3, 7}},
    {"5", {0, 7}},
    {"sus2", {0, 2, 7}},
    {"sus4", {0, 5, 7}},
    {"6", {4, 9, 0, 7}},
    {"m6", {3, 9, 0, 7}},
    {"69", {4, 9, 2, 7, 0}},
    {"7", {4, 10, 0, 7}},
    {"m7", {3, 10, 7, 0}},
    {"maj7", {4, 11, 7, 0}},
    {"9", {4, 10, 2, 7, 0}},
    {"m9", {3, 10, 2, 7, 0}},
    {"maj9", {4, 11, 2, 7, 0}},
    {"add9", {4, 2, 7, 0}},
    {"madd9", {3, 2, 7, 0}},
    {"m11", {3, 10, 5, 7, 0}},
    {"7sus4", {5, 10, 0, 7}},
    {"9sus4", {5, 10, 2, 7, 0}},
    {"maj7#11", {4, 11, 6, 7, 0}},
    {"m7b5", {3, 10, 6, 0}},
    {"dim", {0, 3, 6}},
    {"aug", {0, 4, 8}},
};

// Reads the letter of a note with its # or b, and moves `at` behind them. Returns -1 if there is none.
int pitchClass(const std::string& text, size_t& at) {
    static const int steps[] = {9, 11, 0, 2, 4, 5, 7}; // A to G
    if (at >= text.size() || text[at] < 'A' || text[at] > 'G') return -1;
    int tone = steps[text[at++] - 'A'];
    if (at < text.size() && text[at] == '#')
        ++at, ++tone;
    else if (at < text.size() && text[at] == 'b')
        ++at, --tone;
    // Brings Cb from -1 to 11 and B# from 12 to 0.
    return (tone + 12) % 12;
}
} // namespace

double noteToHertz(double note) { return 440 * std::exp2((note - 69) / 12); }

bool isNote(const std::string& text) {
    size_t at = 0;
    // Exactly one digit must follow the letter and its sign, so C4 and F#3 pass, but C and C10
    // don't.
    return pitchClass(text, at) >= 0 && at + 1 == text.size() && std::isdigit(text[at]);
}

int parseNote(const std::string& text) {
    if (!isNote(text)) throw std::runtime_error("'" + text + "' is no note");
    size_t at = 0;
    int tone = pitchClass(text, at);
    // C4 gives (4 + 1) * 12 + 0 = 60.
    return (text[at] - '0' + 1) * 12 + tone;
}

Chord Chord::parse(const std::string& text) {
    Chord chord;
    size_t at = 0, slash = text.find('/');
    // Without a slash the bass is the root. Am7/G gives root 9, kind m7 and bass 7.
    chord.root = chord.bass = pitchClass(text, at);
    auto kind = KINDS.find(text.substr(at, slash - at));
    if (slash != std::string::npos) chord.bass = pitchClass(text, ++slash);
    if (chord.root < 0 || chord.bass < 0 || kind == KINDS.end())
        throw std::runtime_error("'" + text + "' is no chord");
    chord.tones = kind->second;
    return chord;
}

// Tries a close stack of chord notes from each possible lowest note and keeps the one whose voices
// move least. Needs at least one voice, and `before` must be empty or hold one note per voice. The
// result is empty if no tone of the chord lies from `low` to `high`.
std::vector<int> leadVoices(const Chord& chord, const std::vector<int>& before, int voices, int low,
                            int high) {
    std::vector<int> tones(chord.tones.begin(),
                           chord.tones.begin() + std::min<size_t>(voices, chord.tones.size()));
    auto sounds = [&](int note) {
        return std::any_of(tones.begin(), tones.end(),
                           [&](int t) { return (chord.root + t - note) % 12 == 0; });
    };
    std::vector<int> best;
    double bestWay = 1e9;
    for (int lowest = low; lowest <= high; ++lowest) {
        if (!sounds(lowest)) continue;
        std::vector<int> stack;
        // With more voices than tones, the tones repeat an octave higher.
        for (int note = lowest; int(stack.size()) < voices; ++note)
            if (sounds(note)) stack.push_back(note);
        // Going above `high` is costly but possible, so a narrow range still gets a chord.
        double way = stack.back() > high ? 100 + stack.back() - high : 0;
        // A first chord gathers around the middle of the range. From 60 64 67, F major goes to 60
        // 65 69, a way of 3.
        for (int i = 0; i < voices; ++i)
            way += before.empty() ? std::abs(stack[i] - (low + high) / 2.0) : std::abs(stack[i] - before[i]);
        // On a tie the lower stack stays.
        if (way < bestWay) bestWay = way, best = stack;
    }
    return best;
}

// The lowest note from `low` up with the pitch class of the bass: G from 40 gives 43. Adding 12 is
// needed because the remainder of a negative number is negative.
int bassNote(const Chord& chord, int low) { return low + ((chord.bass - low) % 12 + 12) % 12; }
