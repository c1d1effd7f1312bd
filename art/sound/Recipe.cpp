/*
 * Turns YAML entries into recipes, layers and curves. Each reader starts from the defaults of its
 * struct, overwrites those fields that are present, and then calls Fields::end() to reject names
 * that nobody asked for. Curve::read() brings three ways of writing a value into one list of
 * points, from which Curve::at() works out the value for a moment.
 */
#include "art/sound/Recipe.h"
#include "art/sound/Harmony.h"
#include <algorithm>
#include <cmath>

// Notes the name even if the field is absent, in which case the result tests as false. A field
// that is never taken counts as unknown in end().
YAML::Node Fields::take(const char* name) {
    known.push_back(name);
    return node[name];
}

// Must come after the last take(), or valid fields would be refused. Marks count lines from 0,
// hence the + 1.
void Fields::end() const {
    for (const auto& field : node)
        if (auto name = field.first.as<std::string>();
            std::find(known.begin(), known.end(), name) == known.end())
            throw std::runtime_error("line " + std::to_string(field.first.Mark().line + 1) + ": '" + name +
                                     "' is unknown here");
}

Curve Curve::read(const YAML::Node& node, Kind kind) {
    Curve curve;
    curve.points.clear();
    curve.geometric = kind == FREQUENCY;
    auto add = [&](double time, const YAML::Node& value) {
        // Read as text first, since "D5" and "2x" aren't numbers. std::stod stops at the 'x'.
        auto text = value.as<std::string>();
        if (kind == FREQUENCY && isNote(text))
            curve.points.push_back({time, noteToHertz(parseNote(text)), false});
        else if (kind == FREQUENCY && text.ends_with('x'))
            curve.points.push_back({time, std::stod(text), true});
        else
            curve.points.push_back({time, value.as<double>(), false});
    };
    // A map gives times in seconds, which must rise, as at() looks for the first later point. A
    // list is spread evenly from 0 to 1: three values get the times 0, 0.5 and 1. A single value
    // is one point at 0.
    if (node.IsMap())
        for (const auto& point : node) add(point.first.as<double>(), point.second);
    else if (node.IsSequence())
        for (size_t i = 0; i < node.size(); ++i)
            add(double(i) / std::max<size_t>(1, node.size() - 1), node[i]);
    else
        add(0, node);
    if (curve.points.empty()) throw std::runtime_error("a curve without points");
    curve.stretched = node.IsSequence();
    return curve;
}

double Curve::at(double time, double length, double note) const {
    auto value = [&](const Point& p) { return p.multiple ? p.value * note : p.value; };
    if (stretched) time /= std::max(length, 1e-6);
    auto next = std::find_if(points.begin(), points.end(), [&](const Point& p) { return p.time > time; });
    // Before the first point its value holds, and behind the last point the last value.
    if (next == points.begin()) return value(*next);
    auto last = next - 1;
    if (next == points.end()) return value(*last);
    // Here last->time <= time < next->time, so the divisor is above 0.
    double part = (time - last->time) / (next->time - last->time), a = value(*last), b = value(*next);
    // Frequencies move by equal ratios, as pitch is heard: halfway from 800 to 200 is 400, where a
    // straight line gives 500. They must not be 0 for this.
    return geometric ? a * std::pow(b / a, part) : a + (b - a) * part;
}

EchoSettings readEcho(const YAML::Node& node) {
    EchoSettings echo;
    Fields field(node);
    field("time", echo.time), field("feedback", echo.feedback), field("level", echo.level),
        field("low", echo.low);
    field.end();
    return echo;
}

RoomSettings readRoom(const YAML::Node& node) {
    RoomSettings room;
    Fields field(node);
    field("decay", room.decay), field("level", room.level), field("low", room.low),
        field("early", room.early);
    field.end();
    return room;
}

namespace {
Layer readLayer(const YAML::Node& node) {
    static const std::map<std::string, Wave> waves = {
        {"sine", Wave::SINE},     {"triangle", Wave::TRIANGLE}, {"saw", Wave::SAW},
        {"square", Wave::SQUARE}, {"noise", Wave::NOISE},       {"pink", Wave::PINK},
        {"brown", Wave::BROWN},   {"struck", Wave::STRUCK},
    };
    Layer layer;
    Fields field(node);
    // An unknown wave throws in named() instead of falling back to a sine.
    if (auto wave = field.take("wave")) layer.wave = named(waves, wave.as<std::string>(), "wave");
    field("ratios", layer.ratios), field("fade", layer.fade);
    field("pitch", layer.pitch, Curve::FREQUENCY);
    if (auto unison = field.take("unison"))
        layer.voices = unison[0].as<int>(), layer.cents = unison[1].as<double>();
    if (auto vibrato = field.take("vibrato")) {
        layer.vibratoRate = vibrato[0].as<double>(), layer.vibratoCents = vibrato[1].as<double>();
        if (vibrato.size() > 2) layer.vibratoDelay = vibrato[2].as<double>();
    }
    // A nested entry has its own Fields, so a wrong name inside it is found too.
    if (auto fm = field.take("fm")) {
        Fields part(fm);
        part("ratio", layer.fmRatio), part("amount", layer.fmAmount), part("decay", layer.fmDecay);
        part.end();
    }
    field("at", layer.start), field("level", layer.level), field("pan", layer.pan),
        field("width", layer.width);
    field("attack", layer.attack), field("hold", layer.hold), field("decay", layer.decay);
    field("sustain", layer.sustain), field("release", layer.release), field("steady", layer.steady);
    // These stay empty if absent, which differs from a filter at 0 hertz.
    field("high", layer.high, Curve::FREQUENCY), field("low", layer.low, Curve::FREQUENCY);
    field("band", layer.band, Curve::FREQUENCY), field("q", layer.q), field("drive", layer.drive);
    if (auto scatter = field.take("scatter")) {
        Fields part(scatter);
        auto& s = layer.scatter;
        part("count", s.count), part("over", s.over), part("pitch", s.pitch), part("level", s.level);
        part("early", s.early), part.end();
    }
    field("instrument", layer.instrument), field("notes", layer.notes), field("tempo", layer.tempo);
    field.end();
    return layer;
}
} // namespace

Recipe Recipe::read(const YAML::Node& node) {
    Recipe recipe;
    Fields field(node);
    if (auto note = field.take("note")) recipe.note = parseNote(note.as<std::string>());
    // Without this field the loop does nothing, and the check for empty layers below reports it.
    for (const auto& layer : field.take("layers")) recipe.layers.push_back(readLayer(layer));
    field("takes", recipe.takes), field("vary", recipe.vary), field("length", recipe.length);
    field("loop", recipe.loop), field("stereo", recipe.stereo);
    // Plain numbers here, unlike in a layer: a note name or a curve can't be converted and throws.
    field("high", recipe.high), field("low", recipe.low), field("drive", recipe.drive);
    if (auto echo = field.take("echo")) recipe.echo = readEcho(echo);
    if (auto room = field.take("room")) recipe.room = readRoom(room);
    field("loudness", recipe.loudness), field("also", recipe.also);
    field.end();
    if (recipe.layers.empty()) throw std::runtime_error("no layers");
    if (recipe.loop && recipe.length <= 0) throw std::runtime_error("a loop needs a length");
    return recipe;
}
