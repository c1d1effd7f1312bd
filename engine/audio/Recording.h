// The made sounds: what their table says, and their samples. Short ones and loops are decoded once and stay in
// memory, music and long sounds are decoded while they play.
#pragma once
#include "engine/audio/Vorbis.h"
#include "engine/core/Log.h"
#include "engine/io/Files.h"
#include <atomic>
#include <condition_variable>
#include <deque>
#include <thread>
#include <unordered_map>

constexpr int RATE = 48000; // samples a second, of all that is made, mixed and heard

struct Recording {
    std::string file{};
    double length = 0; // seconds
    bool loops = false;

    std::atomic<bool> ready = false; // before that nobody looks at what stands below
    int channels = 1;
    std::vector<int16_t> samples{};
    Bytes packed{}; // instead of samples, if it is decoded while it plays

    bool isMusic() const { return length > 15; } // no sound is that long, and every piece of music is
    // Long sounds would fill the memory, and few of them play at the same time.
    bool isDecodedWhilePlaying() const { return isMusic() || (length > 2 && !loops); }
    void fill(std::span<const float> from, int sides); // made by code instead of read
};

// Goes through a recording, around its loop if it has one.
class Reader {
public:
    Reader(const Recording& recording, double from); // seconds
    void read(float* stereo, size_t count);          // behind the end comes silence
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
    // With `background` a worker of the program fetches the samples; else they are there at once.
    Library(const Folder& made, Log& log, bool background);
    ~Library();

    Recording* find(std::string_view name) const; // none if there is no such sound
    Recording& add(const std::string& name) { return *(names[name] = &all.emplace_back()); }
    void want(Recording& recording);    // its samples, soon
    void wantNow(Recording& recording); // before all others: it plays already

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
    // Each playing sound is looked up twice a frame. Several names may share a recording.
    std::unordered_map<std::string, Recording*, Hash, std::equal_to<>> names;

    std::thread worker;
    std::mutex busy;
    std::condition_variable called;
    std::deque<Recording*> wanted;
    Recording* inWork = nullptr;
    bool closing = false;
};
