/*
 * Turns the state of the SoundPlayers into a list of notes for the mix, and ends sounds by the
 * program's clock. start and end keep `playing` up to date, events tells players that their sound
 * is over, and layout or render then writes a Score and hands it on. A note that the clock has
 * ended stays in `ending` for a moment, so that a late speaker can finish it.
 */
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/audio/Speaker.h"
#include <algorithm>
#include <yaml-cpp/yaml.h>

constexpr auto BUSES_FILE = "systems/audio/buses.yaml";
constexpr double TOLERANCE_SECONDS = 1e-6;       // the clock counts in microseconds
constexpr double LONGEST_LAG_SECONDS = 0.25;     // how far the speaker may be behind the program's clock
constexpr double LONGEST_SHORT_LOOP_SECONDS = 4; // longer loops are loaded when they first play

struct Mixer::Playing {
    SoundPlayer* player;
    Note note; // empty until the mix plays the sound
};
struct Mixer::Ending {
    Note note;
    double until; // seconds on the program's clock
};

// The order matters: the mix sets up its lines and effects from the buses, so these are read
// first, and the speaker needs the mix, so it comes last.
Mixer::Mixer() : before(clock()), score(std::make_unique<Score>()) {
    auto& program = *Program::current;
    readBuses();
    library = std::make_unique<Library>(program.settings.files.made, program.log, program.settings.window);
    mix = std::make_unique<Mix>(buses, program.settings.window);
    if (program.settings.window) speaker = std::make_unique<Speaker>(*mix);
}
Mixer::~Mixer() { speaker.reset(); } // ends the speaker first, as it still asks for samples

// ---- buses ----

void Mixer::readBuses() {
    auto& program = *Program::current;
    std::string name;
    try {
        for (const auto& entry : YAML::Load(program.settings.files.game.readText(BUSES_FILE).value_or(""))) {
            name = entry.first.Scalar();
            int into = busNumber(entry.second["into"].as<std::string>(""));
            // busNumber sees only the buses read so far, so a later bus feeds an earlier one and
            // no circle can arise. The first bus finds none, and its -1 becomes 0.
            if (into < 0 && !buses.empty()) throw std::runtime_error("feeds no bus above it");
            Bus& bus = buses.emplace_back(Bus{name, std::max(into, 0), entry.second["volume"].as<double>(0)});
            for (const auto& from : entry.second["effects"]) {
                Effect& effect = bus.effects.emplace_back();
                auto kind = from["kind"].as<std::string>();
                if (kind == "lowpass")
                    effect.kind = Effect::Kind::LowPass;
                else if (kind == "delay")
                    effect.kind = Effect::Kind::Delay;
                else if (kind != "amplifier")
                    throw std::runtime_error("there is no effect '" + kind + "'");
                effect.on = from["on"].as<bool>(true);
                for (auto [field, value] : {std::pair("volume", &effect.volume),
                                            {"cutoff", &effect.cutoff},
                                            {"resonance", &effect.resonance},
                                            {"time", &effect.time},
                                            {"feedback", &effect.feedback}})
                    *value = from[field].as<double>(*value);
            }
        }
    } catch (const std::exception& fault) {
        program.log.error(std::string(BUSES_FILE) + ": " + name + ": " + fault.what());
    }
    // The mix takes its final sum from bus 0, so there must be at least one bus.
    if (buses.empty()) buses.push_back({"Master"});
}

int Mixer::busNumber(std::string_view name) const {
    auto found = std::ranges::find(buses, name, &Bus::name);
    return found == buses.end() ? -1 : int(found - buses.begin());
}
// As size_t, -1 becomes a huge number, so one comparison rejects numbers that are negative or too
// large. The spare bus is reset on each such call, so changes to it don't last.
Bus& Mixer::bus(int number) { return size_t(number) < buses.size() ? buses[size_t(number)] : noBus = {}; }
Effect& Mixer::effect(int number, size_t place) {
    auto& effects = bus(number).effects;
    return place < effects.size() ? effects[place] : noEffect = {};
}

// ---- sounds ----

bool Mixer::has(std::string_view sound) const { return library->find(sound); }
double Mixer::length(std::string_view sound) const {
    auto found = library->find(sound);
    return found ? found->length : 0;
}
bool Mixer::loops(std::string_view sound) const {
    auto found = library->find(sound);
    return found && found->loops;
}
Recording* Mixer::known(std::string_view sound) {
    auto found = library->find(sound);
    if (!found && !sound.empty())
        Program::current->log.error("there is no sound '" + std::string(sound) + "'");
    return found;
}
void Mixer::load(std::string_view sound) {
    if (auto found = known(sound); found && speaker) library->want(*found);
}
void Mixer::loadIfShort(std::string_view sound) {
    auto found = known(sound);
    bool isLong = found && (found->isMusic() || (found->loops && found->length > LONGEST_SHORT_LOOP_SECONDS));
    if (found && speaker && !isLong) library->want(*found);
}
bool Mixer::isLoaded(std::string_view sound) const {
    auto found = library->find(sound);
    return found && found->ready;
}
void Mixer::add(const std::string& sound, std::span<const float> stereo, bool loop) {
    auto& recording = library->add(sound);
    recording.length = double(stereo.size() / 2) / SAMPLES_PER_SECOND;
    recording.loops = loop;
    recording.fill(stereo, 2);
}

// ---- players ----

double Mixer::clock() const { return double(Program::current->microseconds()) / 1e6; }

// An emptied note has no reader, so writeScore gives it a new one with a new id, and the mix takes
// a restart for a new sound.
void Mixer::start(SoundPlayer* player) {
    auto known = std::ranges::find(playing, player, &Playing::player);
    if (known == playing.end())
        playing.push_back({player, {}});
    else
        known->note = {}; // the old sound fades out within a few milliseconds
}
void Mixer::end(SoundPlayer* player) {
    std::erase_if(playing, [&](auto& one) { return one.player == player; });
}

// Ends are gathered first and then handled in order of time. Each is checked again, in case an
// earlier runOut has removed, stopped or restarted its player.
void Mixer::events() {
    double now = clock(), passed = now - std::exchange(before, now);
    struct End {
        double moment;
        Weak<SoundPlayer> player;
    };
    std::vector<End> ends;
    for (auto& [player, note] : playing) {
        // The start moves along with the clock, so time spent resting doesn't count as played:
        // after a rest of 2 s, a start at 10 s has become 12 s.
        if (!player->isInTree() || player->isResting())
            player->since += passed;
        else if (double moment = player->endsAt(); moment <= now + TOLERANCE_SECONDS)
            ends.push_back({moment, player});
    }
    std::ranges::stable_sort(ends, {}, &End::moment);
    for (auto& [moment, player] : ends) {
        if (!player || !player->isPlaying() || player->endsAt() > now + TOLERANCE_SECONDS) continue;
        // The speaker is behind and still has to play the end of the sound.
        auto one = std::ranges::find(playing, player.get(), &Playing::player);
        // Moving the note out leaves its reader empty. If the player starts again, it gets a new
        // note while the old one plays on under its own id.
        if (one->note.reader) ending.push_back({std::move(one->note), now + LONGEST_LAG_SECONDS});
        player->runOut(moment);
    }
}

void Mixer::layout() {
    if (!speaker) return;
    writeScore();
    mix->hand(*score);
}
void Mixer::render(std::span<float> stereo) {
    writeScore();
    mix->hand(*score);
    mix->render(stereo.data(), stereo.size() / 2);
}

void Mixer::writeScore() {
    double now = clock();
    // After hand, this is an older Score, so each field is written anew.
    score->ended.clear();
    score->notes.clear();
    score->buses = buses;
    score->clock = std::llround(now * SAMPLES_PER_SECOND);
    score->written = std::chrono::steady_clock::now();

    std::erase_if(ending, [&](auto& one) { return one.until < now; });
    // The mix fades out voices whose id is missing from the notes, so these are listed until their
    // time is up.
    for (auto& one : ending) score->notes.push_back(one.note);
    for (auto& [player, note] : playing) {
        Recording* recording = library->find(player->sound);
        if (!recording || !player->isInTree() || player->isResting()) {
            note = {};
            continue;
        }
        if (!recording->ready) library->wantNow(*recording);
        if (!recording->ready) continue; // still being loaded: it starts a moment later
        if (!note.reader) {
            // A sound that begins late, for instance after loading, joins at its current position:
            // with a start at 10 s and now 10.6 s, the lag of 0.6 s exceeds the limit. This must
            // come before the reader is made, as that begins at `from`.
            if (now - player->since > LONGEST_LAG_SECONDS) player->setFrom(player->position());
            note.id = ++lastNote;
            note.reader = std::make_shared<Reader>(*recording, player->from);
            note.start = recording->isMusic() ? std::llround(player->since * SAMPLES_PER_SECOND) : SOON;
            note.midway = player->from > 0;
        }
        // Written for notes already playing too: the mix finds their voice by id and glides to the
        // new gain.
        note.gain = float(shareOf(player->volume()));
        note.pitch = float(player->wholePitch());
        note.bus = size_t(player->busNumber);
        score->notes.push_back(note);
    }
}
