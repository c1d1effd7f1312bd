// Mixes all sounds for the speaker, in the speaker's own thread, which may never wait. The program hands it a
// Score, which lists what should be heard now. The Mix then starts, changes and ends its voices without
// clicks.
#pragma once
#include "engine/audio/Bus.h"
#include "engine/audio/Recording.h"
#include <chrono>

// The `start` of a note that plays at once. Only music starts at an exact time, so that its pieces stay in
// step.
constexpr int64_t SOON = std::numeric_limits<int64_t>::min();

struct Note {
    uint64_t id = 0; // grows with each note, to tell new notes from ended ones
    std::shared_ptr<Reader> reader{};
    int64_t start = 0;   // samples on the program's clock, or SOON
    bool midway = false; // true: it starts within the recording, so it fades in
    float gain = 1, pitch = 1;
    size_t bus = 0;
};

struct Score {
    Score() { ended.reserve(256); }
    std::vector<Note> notes;
    std::vector<Bus> buses;
    int64_t clock = 0; // the program's clock, in samples
    std::chrono::steady_clock::time_point written;
    std::vector<std::shared_ptr<Reader>> ended; // freed by the program, as that may take long
};

class Mix {
public:
    Mix(const std::vector<Bus>& buses, bool live); // live: between two scores its clock follows real time
    void hand(Score& score);                       // swaps `score` for an old one, to reuse its memory
    void render(float* stereo, size_t count);

private:
    static constexpr size_t CHUNK_SAMPLES = 64; // mixed in one go
    static constexpr size_t HIGHEST_PITCH = 8;
    using Chunk = float[2 * CHUNK_SAMPLES];

    struct Voice {
        uint64_t id;
        std::shared_ptr<Reader> reader;
        int64_t start;
        float gain, goal = 0, pitch = 1;
        size_t bus = 0;
        bool waits = true, ends = false;
        float last[8] = {}; // four samples, each left and right; the voice is between the second and third
        double between = 0; // 0: at the second sample, 1: at the third
        size_t rest = 4;    // samples left in `last` once the reader has ended
    };
    struct EffectState {
        float gain = 1, cutoff = 0, wet = 0;
        float low[2] = {}, band[2] = {};
        std::vector<float> echoes{};
        size_t at = 0;
    };
    struct Line {
        Chunk sum = {};
        float gain = 1;
        std::vector<EffectState> effects{};
    };

    void takeScore();
    void follow(double clock);
    void mixChunk();
    bool sound(Voice& voice);
    void apply(const Effect& effect, EffectState& state, Chunk& sum);
    void limit();

    const bool live;
    std::mutex busy;
    Score handed, score;
    bool fresh = false;

    std::vector<Voice> voices;
    std::vector<Line> lines;
    uint64_t newest = 0;
    double time = -1e18; // the moment that is heard now, in samples on the program's clock
    double tempo = 1;
    Chunk next = {}, out = {};    // `out` plays while `next` waits, see limit
    size_t given = CHUNK_SAMPLES; // samples of `out` that the speaker has got
    float ceiling = 1, limiter = 1;
};
