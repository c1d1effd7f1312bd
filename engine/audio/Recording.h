// A sound or piece of music. Short sounds and short loops are decoded once and stay in memory; music and
// longer sounds are decoded while they play.
#pragma once
#include "engine/audio/Vorbis.h"
#include "engine/core/Log.h"
#include "engine/io/Files.h"
#include <atomic>
#include <condition_variable>
#include <deque>
#include <thread>
#include <unordered_map>

constexpr int SAMPLES_PER_SECOND = 48000; // for all sounds

struct Recording {
    std::string file{};
    double length = 0; // seconds
    bool loops = false;

    std::atomic<bool> ready = false; // while false, only the fields above may be read
    int channels = 1;
    std::vector<int16_t> samples{};
    Bytes packed{}; // the compressed file, which replaces `samples` if it is decoded while it plays

    bool isMusic() const { return length > 15; } // true for all music, and for long loops of ambience
    // Long sounds stay compressed to save memory. Few of them play at the same time, so decoding costs
    // little.
    bool isDecodedWhilePlaying() const { return isMusic() || (length > 2 && !loops); }
    void fill(std::span<const float> from, int sides); // sets samples made by code
};

// Reads the samples of a recording one after the other. A loop begins again at its end.
class Reader {
public:
    Reader(const Recording& recording, double from); // from: seconds
    void read(float* stereo, size_t count);          // gives silence after the end
    void skip(size_t count);
    bool isOver() const { return at >= total && !recording.loops; }

private:
    size_t readOn(float* stereo, size_t most);

    const Recording& recording;
    std::unique_ptr<Vorbis> music;
    size_t at, total;
};

class Library {
public:
    // With `background` a worker thread loads the sounds; without it, `want` does so at once.
    Library(const Folder& made, Log& log, bool background);
    ~Library();

    Recording* find(std::string_view name) const; // nullptr if there is no such sound
    Recording& add(const std::string& name) { return *(names[name] = &all.emplace_back()); }
    void want(Recording& recording);    // loads it soon
    void wantNow(Recording& recording); // loads it before all others, as it should be heard already

private:
    void readTable();
    void fetch(Recording& recording);
    void work();

    const Folder made;
    Log& log;
    std::deque<Recording> all;
    struct Hash {
        using is_transparent = void; // finds a string_view without copying it
        size_t operator()(std::string_view name) const { return std::hash<std::string_view>()(name); }
    };
    // A hash table, as each playing sound is looked up twice a frame. Several names may share a recording.
    std::unordered_map<std::string, Recording*, Hash, std::equal_to<>> names;

    std::thread worker;
    std::mutex busy;
    std::condition_variable called;
    std::deque<Recording*> wanted;
    Recording* inWork = nullptr;
    bool closing = false;
};
