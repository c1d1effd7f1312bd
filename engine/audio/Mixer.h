// Sounds by name, and the buses on which SoundPlayers play them.
//   mixer().bus("Music").volume = -12;
//   mixer().effect("World", 1).cutoff = 800;
// A sound's position and end follow the program's clock, with or without a device: game rules hang on them.
#pragma once
#include "engine/audio/Bus.h"
#include "engine/scene/Program.h"
#include <memory>
#include <span>

class Library;
class Mix;
class Speaker;
class SoundPlayer;
struct Recording;
struct Score;

class Mixer : public Room {
public:
    Mixer();
    ~Mixer() override;

    // ---- buses, as systems/audio/buses.yaml has them ----
    int busNumber(std::string_view name) const; // -1 if there is none, and what is done to that has no effect
    Bus& bus(int number);
    Bus& bus(std::string_view name) { return bus(busNumber(name)); }
    Effect& effect(int bus, size_t number);
    Effect& effect(std::string_view bus, size_t number) { return effect(busNumber(bus), number); }

    // ---- sounds, by the names in *.sounds.yaml and *.music.yaml ----
    bool has(std::string_view sound) const;
    double length(std::string_view sound) const; // seconds; 0 if there is no such sound
    bool loops(std::string_view sound) const;
    void load(std::string_view sound); // so that it starts at once
    // What a player does for its own: long loops and music, which take most of the memory, are only loaded when
    // they first play, and then begin up to a tenth of a second late.
    void loadIfShort(std::string_view sound);
    bool isLoaded(std::string_view sound) const;
    // One made by code: samples from -1 to 1, 48000 a second, left and right in turns.
    void add(const std::string& sound, std::span<const float> stereo, bool loop = false);

    // The next samples, for a program without a device that wants to listen.
    void render(std::span<float> stereo);

    void events() override; // ends what has run out
    void layout() override; // hands what should be heard to the device

private:
    friend class SoundPlayer;
    struct Playing;
    struct Ending;

    void readBuses();
    Recording* known(std::string_view sound); // none, and a line in the log, if there is no such sound
    double clock() const;                     // seconds
    void start(SoundPlayer* player);
    void end(SoundPlayer* player);
    void writeScore();

    std::vector<Bus> buses;
    Bus noBus;
    Effect noEffect;
    std::vector<Playing> playing;
    std::vector<Ending> ending; // over by the clock, but not yet heard to the end
    double before;              // the clock, a frame ago
    uint64_t lastNote = 0;

    std::unique_ptr<Library> library;
    std::unique_ptr<Score> score;
    std::unique_ptr<Mix> mix;
    std::unique_ptr<Speaker> speaker;
};

inline Mixer& mixer() { return Program::current->room<Mixer>(); }
