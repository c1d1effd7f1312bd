#include "engine/audio/Mix.h"
#include <algorithm>

namespace {
// Samples by which music is heard later than the program starts it. Thanks to this delay it starts on time
// even if a frame takes long, and a loop follows its intro without a gap, though the program notices the end
// of the intro a frame late.
constexpr double MUSIC_DELAY_SAMPLES = 0.1 * SAMPLES_PER_SECOND;

// The speaker and the program have different clocks. Once these have drifted apart, all sounds play slightly
// faster or slower until both agree again. Nobody hears a difference of 0.05 %.
constexpr double LARGEST_DRIFT_SAMPLES = 0.01 * SAMPLES_PER_SECOND,
                 SMALLEST_DRIFT_SAMPLES = 0.001 * SAMPLES_PER_SECOND,
                 CLOCK_JUMP_SAMPLES = 0.25 * SAMPLES_PER_SECOND;
constexpr double TEMPO_CORRECTION = 0.0005;

// In each chunk, a volume or filter goes this share of the way to its new value.
constexpr float GLIDE_PER_CHUNK = 0.3f;
constexpr float INAUDIBLE_GAIN = 0.0001f;
constexpr size_t LONGEST_ECHO_SAMPLES = SAMPLES_PER_SECOND;

// Clamps a number and replaces NaN, which would stay in a filter for ever.
double within(double least, double x, double most) { return std::fmin(std::fmax(x, least), most); }

// Multiplies all samples by a factor that moves evenly from one value to another.
template <size_t SIZE> void fade(float (&stereo)[SIZE], float from, float to) {
    if (from == 1 && to == 1) return;
    float step = (to - from) / float(SIZE / 2);
    for (size_t i = 0; i < SIZE; i += 2, from += step) {
        stereo[i] *= from;
        stereo[i + 1] *= from;
    }
}
float glide(float from, float to) {
    float next = from + (to - from) * GLIDE_PER_CHUNK;
    return std::abs(to - next) < INAUDIBLE_GAIN * 0.1f ? to : next;
}
} // namespace

Mix::Mix(const std::vector<Bus>& buses, bool live) : live(live), lines(buses.size()) {
    score.buses = handed.buses = buses;
    for (size_t i = 0; i < buses.size(); ++i) {
        lines[i].gain = float(shareOf(buses[i].volume));
        for (auto& effect : buses[i].effects) {
            auto& state = lines[i].effects.emplace_back();
            state.gain = effect.on ? float(shareOf(effect.volume)) : 1;
            state.cutoff = float(effect.cutoff);
            state.wet = effect.on;
            if (effect.kind == Effect::Kind::Delay) state.echoes.resize(2 * LONGEST_ECHO_SAMPLES);
        }
    }
    voices.reserve(256);
}

// ---- taking over the list of sounds from the program ----

void Mix::hand(Score& next) {
    std::lock_guard lock(busy);
    std::swap(handed, next);
    fresh = true;
}

void Mix::takeScore() {
    {
        std::unique_lock lock(busy, std::try_to_lock);
        if (!lock || !fresh) return;
        std::swap(score, handed);
        fresh = false;
    }
    for (auto& voice : voices) voice.ends = true;
    uint64_t known = newest;
    for (auto& note : score.notes) {
        auto voice = std::ranges::find(voices, note.id, &Voice::id);
        if (voice == voices.end()) {
            if (note.id <= known) continue; // its voice has already ended
            newest = std::max(newest, note.id);
            voices.push_back({note.id, note.reader, note.start, note.midway ? 0 : note.gain});
            voice = voices.end() - 1;
        }
        voice->ends = false;
        voice->goal = note.gain;
        voice->pitch = note.pitch;
        voice->bus = note.bus;
    }
}

void Mix::follow(double clock) {
    double behind = clock - MUSIC_DELAY_SAMPLES - time;
    if (std::abs(behind) > CLOCK_JUMP_SAMPLES) {
        time = std::floor(clock - MUSIC_DELAY_SAMPLES);
        tempo = 1;
    } else if (std::abs(behind) > LARGEST_DRIFT_SAMPLES) {
        tempo = behind > 0 ? 1 + TEMPO_CORRECTION : 1 - TEMPO_CORRECTION;
    } else if (std::abs(behind) < SMALLEST_DRIFT_SAMPLES && tempo != 1) {
        tempo = 1;
        time = std::round(time);
    }
}

void Mix::render(float* stereo, size_t count) {
    takeScore();
    double passed =
        live ? std::chrono::duration<double>(std::chrono::steady_clock::now() - score.written).count() : 0;
    follow(double(score.clock) + passed * SAMPLES_PER_SECOND);
    for (size_t part; count > 0; count -= part, stereo += 2 * part, given += part) {
        if (given == CHUNK_SAMPLES) mixChunk(), given = 0;
        part = std::min(count, CHUNK_SAMPLES - given);
        std::copy_n(out + 2 * given, 2 * part, stereo);
    }
}

// ---- mixing a chunk ----

void Mix::mixChunk() {
    for (auto& line : lines) std::ranges::fill(line.sum, 0.0f);
    for (size_t i = 0; i < voices.size();) {
        if (sound(voices[i])) {
            ++i;
            continue;
        }
        score.ended.push_back(std::move(voices[i].reader));
        std::swap(voices[i], voices.back());
        voices.pop_back();
    }
    time += CHUNK_SAMPLES * tempo;

    for (size_t i = lines.size(); i-- > 0;) { // the last bus first, as each feeds an earlier one
        Line& line = lines[i];
        const Bus& bus = score.buses[i];
        for (size_t e = 0; e < line.effects.size(); ++e) apply(bus.effects[e], line.effects[e], line.sum);
        float gain = glide(line.gain, float(shareOf(bus.volume)));
        fade(line.sum, line.gain, gain);
        line.gain = gain;
        if (i == 0) break;
        float* into = lines[size_t(bus.into)].sum;
        for (size_t s = 0; s < 2 * CHUNK_SAMPLES; ++s) into[s] += line.sum[s];
    }
    limit();
}

// Adds the next samples of a voice to its bus. False once the voice is over.
bool Mix::sound(Voice& voice) {
    size_t from = 0;
    if (voice.waits) {
        if (voice.ends) return false;
        double ahead = voice.start == SOON ? 0 : double(voice.start) - time;
        if (ahead > CHUNK_SAMPLES - 1) return true;
        if (ahead > 0) from = size_t(std::ceil(ahead));
        if (ahead < 0) voice.reader->skip(size_t(-ahead * voice.pitch));
        voice.reader->read(voice.last + 2, 3);
        voice.waits = false;
    }

    double step = within(0.01, voice.pitch * tempo, HIGHEST_PITCH);
    double to = voice.between + double(CHUNK_SAMPLES - from) * step;
    auto used = size_t(to);
    float in[2 * (CHUNK_SAMPLES * HIGHEST_PITCH + 8)];
    std::copy_n(voice.last, 8, in);
    bool over = voice.reader->isOver();
    voice.reader->read(in + 8, used);

    float gain = voice.gain, goal = voice.ends ? 0 : voice.goal;
    float next = glide(gain, goal), rise = (next - gain) / CHUNK_SAMPLES;
    float* sum = lines[voice.bus].sum;
    for (size_t i = from; i < CHUNK_SAMPLES; ++i, gain += rise) {
        double at = voice.between + double(int(i - from)) * step;
        int before = int(at);
        const float* s = in + 2 * before;
        auto x = float(at - before);
        // A cubic curve through four samples; x leads from the second to the third.
        for (int side = 0; side < 2; ++side, ++s) {
            float slope = (s[4] - s[0]) / 2, drop = s[2] - s[4], b = slope + drop;
            float a = b + drop + (s[6] - s[2]) / 2;
            sum[2 * i + size_t(side)] += (((a * x - b - a) * x + slope) * x + s[2]) * gain;
        }
    }
    std::copy_n(in + 2 * used, 8, voice.last);
    voice.between = to - double(used);
    voice.gain = next;
    if (over) voice.rest -= std::min(voice.rest, used);
    return voice.rest > 0 && !(voice.ends && next < INAUDIBLE_GAIN);
}

void Mix::apply(const Effect& effect, EffectState& state, Chunk& sum) {
    float wet = glide(state.wet, effect.on);
    switch (effect.kind) {
    case Effect::Kind::Amplifier: {
        float gain = glide(state.gain, effect.on ? float(shareOf(effect.volume)) : 1);
        fade(sum, state.gain, gain);
        state.gain = gain;
        break;
    }
    case Effect::Kind::LowPass: {
        state.cutoff = glide(state.cutoff, float(within(10, effect.cutoff, SAMPLES_PER_SECOND * 0.45)));
        auto g = float(std::tan(PI * state.cutoff / SAMPLES_PER_SECOND));
        auto damping = float(2 * (1 - within(0, effect.resonance, 0.98)));
        float scale = 1 / (1 + g * (g + damping));
        for (size_t i = 0; i < 2 * CHUNK_SAMPLES; ++i) {
            float &low = state.low[i % 2], &band = state.band[i % 2];
            float newBand = (band + g * (sum[i] - low)) * scale, newLow = low + g * newBand;
            band = 2 * newBand - band;
            low = 2 * newLow - low;
            sum[i] += (newLow - sum[i]) * wet;
        }
        break;
    }
    case Effect::Kind::Delay: { // switched off, it takes no new sound, but its last echoes fade away
        auto gain = float(shareOf(effect.volume)), again = float(within(0, effect.feedback, 0.95));
        size_t way = size_t(within(1, effect.time * SAMPLES_PER_SECOND, LONGEST_ECHO_SAMPLES - 1));
        for (size_t i = 0; i < CHUNK_SAMPLES; ++i, state.at = (state.at + 1) % LONGEST_ECHO_SAMPLES)
            for (size_t side = 0; side < 2; ++side) {
                float echo =
                    state.echoes[2 * ((state.at + LONGEST_ECHO_SAMPLES - way) % LONGEST_ECHO_SAMPLES) + side];
                state.echoes[2 * state.at + side] = sum[2 * i + side] * wet + echo * again;
                sum[2 * i + side] += echo * gain;
            }
        break;
    }
    }
    state.wet = wet;
}

// Lowers the volume while too many sounds play at once, as they would be distorted. Each chunk is held back
// until the next one is mixed, so that the volume is down before a peak comes.
void Mix::limit() {
    constexpr float HIGHEST_PEAK = 0.97f, RECOVERY_PER_CHUNK = 0.01f;
    std::ranges::copy(next, out);
    std::ranges::copy(lines[0].sum, next);
    float peak = 0;
    for (float sample : next) peak = std::max(peak, std::abs(sample));
    float behind = peak > HIGHEST_PEAK ? HIGHEST_PEAK / peak : 1;
    float level = std::min({ceiling, behind, limiter + (1 - limiter) * RECOVERY_PER_CHUNK});
    if (level > 0.9999f) level = 1;
    fade(out, limiter, level);
    limiter = level;
    ceiling = behind;
}
