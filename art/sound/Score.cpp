/*
 * Plays written scores with instruments that are recipes. perform() reads a piece, lets an
 * Orchestra mix its parts over a row of sections, fits the intros to the loop and gives all of
 * them one gain. In the Orchestra, each part's lines are split into words, and each word becomes
 * notes by way of the chord that sounds at that beat. playPhrase() uses the same words for a
 * single layer, without chords or sections.
 */
#include "art/sound/Score.h"
#include "art/sound/Effects.h"
#include "art/sound/Harmony.h"
#include "art/sound/Measure.h"
#include <algorithm>
#include <sstream>
#include <stdexcept>

namespace {
// A word of a part's line, such as "D5" or "c:3!".
struct Word {
    std::string text;
    double steps = 1, force = 0.75;
};

// Splits a line into words and adds up their steps. `stepsInBar` serves only to check the bar
// lines, which make no sound.
std::vector<Word> readLine(const std::string& line, double stepsInBar) {
    std::vector<Word> words;
    std::istringstream in(line);
    double steps = 0;
    for (std::string text; in >> text;) {
        if (text == "|") {
            // Counts from the start of the line: with 4 steps in a bar, a bar line behind 6 steps
            // is at bar 1.5 and throws. The tolerance lets thirds of a step add up to whole bars.
            if (double bars = steps / stepsInBar; std::abs(bars - std::round(bars)) > 1e-6)
                throw std::runtime_error("a bar line amid a bar, behind " + std::to_string(steps) +
                                         " steps of '" + line + "'");
            continue;
        }
        Word word;
        if (size_t colon = text.find(':'); colon != std::string::npos) {
            word.steps = std::stod(text.substr(colon + 1));
            // Cuts out the length but keeps the mark behind it, so "c:3!" becomes "c!" with 3
            // steps. Without a mark, the rest of the word goes.
            text.erase(colon, text.find_first_of("!?", colon) - colon);
        }
        if (text.ends_with('!'))
            word.force = 1, text.pop_back();
        else if (text.ends_with('?'))
            word.force = 0.5, text.pop_back();
        steps += word.steps;
        word.text = text;
        // "D5 _ _" is one note of 3 steps. At the start of a line there is nothing to lengthen, so
        // "_" stays as a word, which choose() treats as a rest.
        if (text == "_" && !words.empty())
            words.back().steps += word.steps;
        else
            words.push_back(word);
    }
    // playLine() repeats the words until the section is full, and would never get there with a
    // line that takes no time.
    if (steps <= 0) throw std::runtime_error("an empty line");
    return words;
}

// "D4+F4" gives two notes that sound together.
std::vector<int> readNotes(const std::string& text) {
    std::vector<int> notes;
    std::istringstream in(text);
    for (std::string note; std::getline(in, note, '+');) notes.push_back(parseNote(note));
    return notes;
}

struct Section {
    std::vector<std::pair<double, Chord>> chords; // each with the beat on which it begins
    double beats = 0;
    Curve force = 0.8;

    const Chord& at(double beat) const {
        // The chord before the first one that begins later. This needs a chord at beat 0, which
        // readSection() ensures. The tolerance is for beats that rounding leaves just short of a
        // change.
        auto next =
            std::find_if(chords.begin(), chords.end(), [&](auto& c) { return c.first > beat + 1e-6; });
        return std::prev(next)->second;
    }
};

struct Part {
    std::string instrument;
    // `step` is in beats, `strum` and `loose` are in seconds, and `far` is the share that goes to
    // the hall.
    double step = 1, level = 0, pan = 0, far = 0.4, strum = 0, loose = 0.006;
    int low = 48, high = 72, voices = 4;
    std::optional<EchoSettings> echo;
    std::map<std::string, std::string> plays;
};

// Keeps only a reference to the instruments, which must outlive it.
class Orchestra {
public:
    Orchestra(const YAML::Node& score, const Instruments& instruments) : instruments(instruments) {
        Fields field(score);
        // Comes before the sections, as readSection() counts with `beatsInBar`. The sections in
        // turn come before the parts, whose lines name them.
        field("tempo", tempo), field("beats", beatsInBar);
        if (auto node = field.take("room")) room = readRoom(node);
        for (const auto& node : field.take("sections"))
            sections[node.first.as<std::string>()] = readSection(node.second);
        for (const auto& node : field.take("parts"))
            parts[node.first.as<std::string>()] = readPart(node.second);
        // perform() reads the pieces; they are taken here only so that end() accepts the field.
        field.take("pieces"), field.end();
    }

    size_t length(const std::vector<std::string>& names) const {
        double beats = 0;
        for (auto& name : names) beats += named(sections, name, "section").beats;
        // Rounds the sum and not each section, so errors don't add up. 16 beats at tempo 80 are 12
        // seconds.
        return size_t(std::lround(seconds(beats) * SAMPLES_PER_SECOND));
    }

    using Cast = std::map<std::string, std::string>;
    Tape play(const std::vector<std::string>& names, const std::vector<std::string>& heard, const Cast& cast,
              bool ring) const {
        // Checked first, as a misspelled name would otherwise just leave a part out or keep its
        // usual instrument.
        for (auto& one : cast) named(parts, one.first, "part");
        for (auto& one : heard) named(parts, one, "part");
        size_t samples = length(names);
        Tape near(samples, ring), hall(samples, ring), own(samples, ring);
        for (auto& [name, part] : parts) {
            if (!heard.empty() && std::find(heard.begin(), heard.end(), name) == heard.end()) continue;
            // One tape serves all parts in turn, so the part before must be wiped.
            own.silence();
            auto other = cast.find(name);
            const std::string& instrument = other == cast.end() ? part.instrument : other->second;
            // The seed comes from the part's name, so its random shifts don't depend on which
            // other parts are heard.
            playPart(part, named(instruments, instrument, "instrument"), names, own, hashOf(name));
            if (part.echo) {
                EchoSettings echo = *part.echo;
                // In a part the echo's time is written in beats: 0.75 at tempo 80 becomes 0.5625
                // seconds.
                echo.time = seconds(echo.time);
                through(own, Echo(echo), echo.time * 10);
            }
            near.add(own, fromDecibel(part.level) * (1 - part.far));
            hall.add(own, fromDecibel(part.level) * part.far);
        }
        // All parts share one room, so it runs once, after their far shares are mixed.
        through(hall, Room(room), room.decay);
        near.add(hall);
        cutBelow(near, 30);
        lift(near, 1500, 6); // more treble makes the music clearer
        return near;
    }

private:
    double seconds(double beats) const { return beats * 60 / tempo; }

    Section readSection(const YAML::Node& node) const {
        Section section;
        Fields field(node);
        std::istringstream bars(field.take("chords").as<std::string>());
        // Each bar lasts `beatsInBar`, even an empty one, in which the chord before sounds on.
        // Chords in a bar share it evenly: two begin at beats 0 and 2 of 4, three at 0, 1.33 and
        // 2.67.
        for (std::string bar; std::getline(bars, bar, '|'); section.beats += beatsInBar) {
            std::istringstream words(bar);
            std::vector<std::string> chords{std::istream_iterator<std::string>(words), {}};
            for (size_t i = 0; i < chords.size(); ++i)
                section.chords.push_back(
                    {section.beats + beatsInBar * i / chords.size(), Chord::parse(chords[i])});
        }
        field("force", section.force), field.end();
        // A '|' at the very start makes an empty first bar and ends up here.
        if (section.chords.empty() || section.chords[0].first > 0)
            throw std::runtime_error("no chord to begin with");
        return section;
    }

    Part readPart(const YAML::Node& node) const {
        Part part;
        Fields field(node);
        field("instrument", part.instrument), field("step", part.step), field("level", part.level);
        field("pan", part.pan), field("far", part.far), field("strum", part.strum),
            field("loose", part.loose);
        field("voices", part.voices), field("plays", part.plays);
        if (auto range = field.take("range"))
            part.low = parseNote(range[0].as<std::string>()),
            part.high = parseNote(range[1].as<std::string>());
        if (auto echo = field.take("echo")) part.echo = readEcho(echo);
        field.end();
        // playPart() looks up only the sections that are played, so a misspelled one would pass
        // unnoticed.
        for (auto& line : part.plays) named(sections, line.first, "section");
        return part;
    }

    void playPart(const Part& part, const Recipe& instrument, const std::vector<std::string>& names,
                  Tape& tape, uint64_t seed) const {
        Chance chance(seed);
        std::vector<int> voices; // the last chord: the next one moves as little as possible from it
        double start = 0;
        for (auto& name : names) {
            const Section& section = named(sections, name, "section");
            // A part without a line for this section rests, but `start` still moves on. With steps
            // of half a beat, a bar of 4 beats has 8 steps.
            if (auto line = part.plays.find(name); line != part.plays.end())
                playLine(readLine(line->second, beatsInBar / part.step), part, instrument, section, start,
                         voices, tape, chance);
            start += section.beats;
        }
    }

    void playLine(const std::vector<Word>& words, const Part& part, const Recipe& instrument,
                  const Section& section, double start, std::vector<int>& voices, Tape& tape,
                  Chance& chance) const {
        constexpr double DELAY_SECONDS = 0.02; // `loose` up to this value can't move a note before the start
        double beat = 0;
        // Starts the line again until the section is full; the last word is cut at its end.
        for (size_t i = 0; beat < section.beats - 1e-6; ++i) {
            const Word& word = words[i % words.size()];
            const double beats = std::min(word.steps * part.step, section.beats - beat);
            // A force such as [0.5, 1] grows over the whole section, however often the line
            // repeats.
            const double force =
                word.force * section.force.at(beat, section.beats) * (0.92 + 0.16 * chance.unit());
            double late = DELAY_SECONDS + part.loose * chance.both();
            for (int note : choose(word.text, part, instrument, section.at(beat), voices)) {
                ::play(instrument, {double(note), std::min(force, 1.0), seconds(beats), part.pan}, tape,
                       seconds(start + beat) + late, chance);
                // The notes of a chord come one after the other, and the delay adds up from note
                // to note.
                late += part.strum * (0.8 + 0.4 * chance.unit());
            }
            beat += beats;
        }
    }

    static std::vector<int> choose(const std::string& word, const Part& part, const Recipe& instrument,
                                   const Chord& chord, std::vector<int>& voices) {
        if (word == "-" || word == "_") return {};
        if (word == "x") return {int(instrument.note)};
        if (word == "b") return {bassNote(chord, part.low)};
        // The lower-case words above are tested first, so what is left and doesn't begin with a
        // digit is read as names of notes.
        if (word != "c" && !std::isdigit(word[0])) return readNotes(word);
        // Also stores the notes in the caller's `voices`, from which the next chord is led. The
        // other words leave them alone.
        voices = leadVoices(chord, voices, part.voices, part.low, part.high);
        if (word == "c") return voices;
        // Numbers count the chord's notes from 1, and go on an octave higher: with 4 voices, "6"
        // gives index 5, so the second note plus 12 half tones.
        int number = std::stoi(word) - 1, count = int(voices.size());
        return {voices[number % count] + 12 * (number / count)};
    }

    const Instruments& instruments;
    double tempo = 80, beatsInBar = 4;
    RoomSettings room{3, -8, 5000, 0.02};
    std::map<std::string, Section> sections;
    std::map<std::string, Part> parts;
};

// Blends the end of an intro into the end of its loop, so that the start of the loop follows without a jump.
void leanInto(Tape& intro, const Tape& loop) {
    const size_t length = std::min({size_t(SAMPLES_PER_SECOND * 0.4), intro.size(), loop.size()});
    for (size_t i = 0; i < length; ++i) {
        // The share reaches exactly 1 at the last sample, so the intro ends on the loop's own last
        // sample, which the loop's start is made to follow.
        float part = float(i + 1) / length;
        size_t to = intro.size() - length + i, from = loop.size() - length + i;
        intro.left[to] += (loop.left[from] - intro.left[to]) * part;
        intro.right[to] += (loop.right[from] - intro.right[to]) * part;
    }
}
} // namespace

std::vector<Piece> perform(const YAML::Node& score, const std::string& name, const Instruments& instruments) {
    std::vector<std::string> play, parts, also;
    std::map<std::string, std::vector<std::string>> intro;
    Orchestra::Cast cast;
    bool loop = false;
    double loudness = -20;
    Fields field(score["pieces"][name]);
    field("play", play), field("parts", parts), field("cast", cast), field("loop", loop),
        field("intro", intro);
    field("loudness", loudness), field("also", also), field.end();

    Orchestra orchestra(score, instruments);
    std::vector<Piece> pieces;
    // Stays at index 0, where the intros and the gain look for it.
    pieces.push_back({name, orchestra.play(play, parts, cast, loop), loop, "", also});
    // A loop must keep its exact length, so it isn't trimmed.
    if (!loop) trim(pieces[0].tape);
    for (auto& [introName, sections] : intro) {
        Tape tape = orchestra.play(sections, parts, cast, false);
        // Brings the intro to the length of its beats, so that the loop enters on time. This must
        // come before leanInto(), which lines up the two ends.
        tape.resize(orchestra.length(sections));
        leanInto(tape, pieces[0].tape);
        pieces.push_back({introName, std::move(tape), false, name, {}});
    }
    // The piece and its intros get the same gain, as a difference would be heard where they meet.
    double gain = fromDecibel(loudness - loudnessOf(pieces[0].tape));
    for (Piece& piece : pieces) amplify(piece.tape, gain);
    return pieces;
}

void playPhrase(const Layer& layer, const Instruments& instruments, double shift, Tape& tape,
                Chance& chance) {
    const Recipe& instrument = named(instruments, layer.instrument, "instrument");
    // A phrase has one gain for all its notes, so only the first value of a changing level counts.
    double at = layer.start, beat = 60 / layer.tempo, gain = fromDecibel(layer.level.at(0, 1));
    Tape own(tape.ring ? tape.size() : 0, tape.ring);
    // With 1 step in a bar, bar lines may stand behind any whole number of steps.
    for (const Word& word : readLine(layer.notes, 1)) {
        if (word.text != "-")
            for (int note : word.text == "x" ? std::vector{int(instrument.note)} : readNotes(word.text))
                play(instrument, {double(note), word.force, word.steps * beat, layer.pan, shift}, own, at,
                     chance);
        // A rest moves the time too. At tempo 120, "D5:3" takes 1.5 seconds.
        at += word.steps * beat;
    }
    tape.add(own, gain);
}
