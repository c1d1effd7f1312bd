// All sounds by name, and the buses through which SoundPlayers play them.
//   mixer().bus("Music").volume = -12;
//   mixer().effect("World", 1).cutoff = 800;
// The position and the end of a sound follow the program's clock, with or without a speaker, as rules of the
// game depend on them.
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
    int busNumber(std::string_view name) const; // -1 if it is missing; changes to bus -1 have no effect
    Bus& bus(int number);
    Bus& bus(std::string_view name) { return bus(busNumber(name)); }
    Effect& effect(int bus, size_t number);
    Effect& effect(std::string_view bus, size_t number) { return effect(busNumber(bus), number); }

    // ---- sounds, by the names in *.sounds.yaml and *.music.yaml ----
    bool has(std::string_view sound) const;
    double length(std::string_view sound) const; // seconds; 0 if there is no such sound
    bool loops(std::string_view sound) const;
    void load(std::string_view sound); // loads a sound in advance, so that it starts at once
    // Loads a sound of a SoundPlayer in advance, but no music or long loops, as these take most of the
    // memory: they are loaded when they first play, and start up to a tenth of a second late.
    void loadIfShort(std::string_view sound);
    bool isLoaded(std::string_view sound) const;
    // Adds a sound made by code: samples from -1 to 1, 48000 a second, left and right in turns.
    void add(const std::string& sound, std::span<const float> stereo, bool loop = false);

    // Gives the next samples of all that is heard, for programs without a speaker.
    void render(std::span<float> stereo);

    void events() override; // ends the sounds that are over
    void layout() override; // tells the speaker what should be heard

private:
    friend class SoundPlayer;
    struct Playing;
    struct Ending;

    void readBuses();
    Recording* known(std::string_view sound); // a missing sound logs an error and gives nullptr
    double clock() const;                     // seconds
    void start(SoundPlayer* player);
    void end(SoundPlayer* player);
    void writeScore();

    std::vector<Bus> buses;
    Bus noBus;
    Effect noEffect;
    std::vector<Playing> playing;
    std::vector<Ending> ending; // sounds that are over on the program's clock, but still heard
    double before;              // the program's clock in the last frame, in seconds
    uint64_t lastNote = 0;

    std::unique_ptr<Library> library;
    std::unique_ptr<Score> score;
    std::unique_ptr<Mix> mix;
    std::unique_ptr<Speaker> speaker;
};

inline Mixer& mixer() { return Program::current->room<Mixer>(); }
