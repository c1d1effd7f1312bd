// The sum of all that sounds. It runs on the device's own thread and never waits: the program hands it a
// score of what should be heard now, and it starts, ends and moves its voices toward that without a click.
#pragma once
#include "engine/audio/Bus.h"
#include "engine/audio/Recording.h"
#include <chrono>

// Music starts on its very sample, so that what belongs together stays in step; all else as soon as can be.
constexpr int64_t SOON = std::numeric_limits<int64_t>::min();

struct Note {
    uint64_t id = 0; // rises: a higher one than ever before is new
    std::shared_ptr<Reader> reader{};
    int64_t start = 0;   // on the program's clock, in samples; or SOON
    bool midway = false; // does not begin at its beginning: fades in
    float gain = 1, pitch = 1;
    size_t bus = 0;
};

struct Score {
    Score() { ended.reserve(256); }
    std::vector<Note> notes;
    std::vector<Bus> buses;
    int64_t clock = 0; // of the program, in samples
    std::chrono::steady_clock::time_point written;
    std::vector<std::shared_ptr<Reader>> ended; // come back to be freed where that may take its time
};

class Mix {
public:
    Mix(const std::vector<Bus>& buses, bool live); // live: the clock runs on between two scores
    void hand(Score& score);                       // gives an old one back
    void render(float* stereo, size_t count);

private:
    static constexpr size_t CHUNK = 64; // in which levels and filters move
    static constexpr size_t HIGHEST_PITCH = 8;
    using Chunk = float[2 * CHUNK];

    struct Voice {
        uint64_t id;
        std::shared_ptr<Reader> reader;
        int64_t start;
        float gain, goal = 0, pitch = 1;
        size_t bus = 0;
        bool waits = true, ends = false;
        float last[8] = {}; // the one before, the present and the next two samples, both sides
        double between = 0; // the present and the next
        size_t rest = 4;    // samples that are still in `last` when the reader is over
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
    double time = -1e18; // of what is heard now, on the program's clock
    double tempo = 1;
    Chunk next = {}, out = {}; // the one behind is known before one goes out: see limit
    size_t given = CHUNK;      // of `out`
    float ceiling = 1, limiter = 1;
};
