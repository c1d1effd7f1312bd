// Sounds are recipes. They stand in *.sounds.yaml beside the thing that is heard, each under the name
// by which the game plays it:
//
//   walker_die:
//     takes: 3                       # makes walker_die_1 to walker_die_3, each a little different
//     loudness: -18                  # of its loudest part, in decibels
//     room: {decay: 0.8, level: -14}
//     layers:
//       - {wave: struck, ratios: [1, 1.6, 2.4], pitch: D3, decay: 0.4}
//       - {wave: noise, decay: 0.3, low: {0: 4000, 0.2: 300}, drive: 2, level: -6}
//
// The entries of a recipe, with their usual values in brackets:
//   note       the sound's note (A4)
//   takes      number of files, of which the game plays one at random; vary: their notes lie up to
//              this many half tones above or below `note` (0.4)
//   layers     sounds that are heard together
//   length     seconds after which the sound has faded out; without it, the sound rings on
//   loop       true makes a loop that is `length` seconds long
//   high, low  filters that remove what is lower than `high` and higher than `low`, in hertz
//   drive      distorts the sound, from 1 on clearly
//   echo       {time, feedback, level, low}
//   room       {decay, level, low, early}: reverberation
//   stereo     true keeps two channels
//   also       [names]: further names for the same file
//
// The entries of a layer:
//   wave       sine, triangle, saw, square, noise, pink, brown or struck. A struck body rings at its pitch
//              times each of the `ratios`; the higher of these tones end sooner, the more so the larger
//              `fade` is
//   pitch      a frequency (the recipe's note)
//   unison     [voices, cents]: several voices, slightly out of tune; width: how far they spread sideways
//   vibrato    [hertz, cents, delay]
//   fm         {ratio, amount, decay}: frequency modulation by a second sine
//   at         seconds until the layer starts
//   level      decibels
//   pan        -1 (left) to 1 (right)
//   attack, hold, decay, sustain, release
//              the envelope, in seconds; `sustain` is a share of the full level. If it is 0, the layer ends
//              after `decay`, otherwise after `release`
//   steady     true lets the layer sound during the whole loop
//   high, low, band    filters that remove what is lower, what is higher, and what is further away;
//              q: their sharpness
//   drive      distorts the layer
//   scatter    {count, over, pitch, level, early}: plays the layer `count` times at random moments within
//              `over` seconds, each up to `pitch` half tones higher or lower and up to `level` decibels
//              softer. The larger `early` is, the more of them come near the start
//   instrument, notes, tempo    a phrase for an instrument, written as in Score.h
//
// In a layer, a frequency is a number of hertz, a note ("D5") or a multiple of the note played ("2x").
// Frequencies, levels and amounts may change while the sound plays: {0: 800, 0.1: 200} gives values at times
// in seconds, [800, 200] the first and the last value.
#pragma once
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>
#include <yaml-cpp/yaml.h>

class Curve {
public:
    Curve(double constant = 0) : points{{0, constant, false}} {}
    enum Kind { PLAIN, FREQUENCY };
    static Curve read(const YAML::Node& node, Kind kind = PLAIN);

    // `length`: seconds over which a curve such as [800, 200] runs. `note`: the hertz that "2x" doubles.
    double at(double time, double length, double note = 1) const;
    bool moves() const { return points.size() > 1; }

private:
    struct Point {
        double time, value;
        bool multiple;
    };
    std::vector<Point> points;
    bool stretched = false, geometric = false;
};

enum class Wave { SINE, TRIANGLE, SAW, SQUARE, NOISE, PINK, BROWN, STRUCK };

struct Layer {
    Wave wave = Wave::SINE;
    std::vector<double> ratios = {1};
    double fade = 0.7;
    std::optional<Curve> pitch;
    int voices = 1;
    double cents = 0, width = 0.7;
    double vibratoRate = 0, vibratoCents = 0, vibratoDelay = 0;
    double fmRatio = 1, fmDecay = 0;
    Curve fmAmount;

    double start = 0, pan = 0;
    Curve level;
    double attack = 0.002, hold = 0, decay = 0.3, sustain = 0, release = 0.05;
    bool steady = false;
    std::optional<Curve> high, low, band;
    double q = 0.7, drive = 0;

    struct Scatter {
        int count = 1;
        double over = 0, pitch = 0, level = 0, early = 1;
    } scatter;
    std::string instrument, notes;
    double tempo = 60;
};

struct EchoSettings {
    double time = 0.3, feedback = 0.4, level = -12, low = 4000;
};
struct RoomSettings {
    double decay = 1, level = -14, low = 6000, early = 0.01;
};

struct Recipe {
    double note = 69;
    std::vector<Layer> layers;
    int takes = 1;
    double vary = 0.4;
    double length = 0;
    bool loop = false, stereo = false;
    double high = 0, low = 0, drive = 0;
    std::optional<EchoSettings> echo;
    std::optional<RoomSettings> room;
    double loudness = -20;
    double gain = 1; // factor that makes all instruments equally loud
    std::vector<std::string> also;

    static Recipe read(const YAML::Node& node);
};
using Instruments = std::map<std::string, Recipe>;

// Finds an entry by the name that a recipe gives. Throws if there is none, and says which is missing.
template <class Map> const auto& named(const Map& map, const std::string& name, const char* kind) {
    auto found = map.find(name);
    if (found == map.end()) throw std::runtime_error(std::string("no ") + kind + " '" + name + "'");
    return found->second;
}

// Reads the fields of one entry. An unknown field is an error, as it is mostly a typing mistake.
class Fields {
public:
    explicit Fields(const YAML::Node& node) : node(node) {}
    template <class T> void operator()(const char* name, T& value) {
        if (YAML::Node field = take(name)) value = field.as<T>();
    }
    void operator()(const char* name, Curve& value, Curve::Kind kind = Curve::PLAIN) {
        if (YAML::Node field = take(name)) value = Curve::read(field, kind);
    }
    void operator()(const char* name, std::optional<Curve>& value, Curve::Kind kind) {
        if (YAML::Node field = take(name)) value = Curve::read(field, kind);
    }
    YAML::Node take(const char* name);
    void end() const; // throws if the entry has unknown fields

private:
    const YAML::Node node;
    std::vector<std::string> known;
};

EchoSettings readEcho(const YAML::Node& node);
RoomSettings readRoom(const YAML::Node& node);
