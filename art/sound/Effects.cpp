/*
 * Processes finished sound sample by sample. `Room`, `Echo` and the small filters here share one
 * form, a `step` that changes a left and a right sample in place and remembers what came before,
 * so samples must arrive in order. `through` drives such an effect over a tape. The functions at
 * the end filter, amplify and cut whole tapes; all changes of loudness go through `bend`.
 */
#include "art/sound/Effects.h"
#include "art/sound/Measure.h"
#include <algorithm>

Room::Room(const RoomSettings& settings) : level(fromDecibel(settings.level)) {
    // These lengths have no common divisor, as the room would hum if echoes coincided.
    static const int samples[LINES] = {1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797,
                                       3011, 3203, 3433, 3607, 3847, 4073, 4327, 4597};
    static const int diffusion[] = {142, 379, 523, 691};
    // A long decay also makes the room larger, within limits: a decay of 1 gives 0.8, which turns
    // 1433 samples into 1147.
    double size = std::clamp(0.5 + settings.decay * 0.3, 0.5, 1.3);
    for (int i = 0; i < LINES; ++i) {
        lines[i].samples.resize(size_t(samples[i] * size) | 1);
        // Each trip through a line loses so much that the sound is down to a thousandth after
        // `decay` seconds. Longer lines make fewer trips and so lose more on each.
        gains[i] = std::pow(10, -3.0 * lines[i].samples.size() / (settings.decay * SAMPLES_PER_SECOND));
    }
    for (int i = 0; i < 4; ++i) diffusers[i].samples.resize(diffusion[i]);
    // At least one sample, since `pass` divides by the length.
    early.samples.resize(std::max<size_t>(1, size_t(settings.early * SAMPLES_PER_SECOND)));
    damping = std::exp(-2 * M_PI * settings.low / SAMPLES_PER_SECOND);
}

void Room::step(float& left, float& right) {
    auto pass = [](Delay& line, float in) {
        float out = line.samples[line.at];
        line.samples[line.at] = in;
        line.at = (line.at + 1) % line.samples.size();
        return out;
    };
    float in = pass(early, (left + right) * 0.5f);
    for (Delay& line : diffusers) {
        // Feeding back and subtracting the same 0.6 smears a click over time without favouring any
        // frequency.
        float old = line.samples[line.at], fed = in + old * 0.6f;
        pass(line, fed);
        in = old - fed * 0.6f;
    }
    float out[LINES], sum = 0, wetLeft = 0, wetRight = 0;
    for (int i = 0; i < LINES; ++i) {
        Delay& line = lines[i];
        // Reads without moving on. All lines must be read before the first is written, because
        // each gets a share of the sum of all.
        float sample = line.samples[line.at] * gains[i];
        out[i] = line.damped = sample + (line.damped - sample) * damping;
        sum += out[i];
        (i % 2 ? wetRight : wetLeft) += i % 4 < 2 ? out[i] : -out[i];
    }
    // Taking 2/LINES of the sum from each line mixes them without adding or losing energy, so only
    // gains and damping make the room fade.
    for (int i = 0; i < LINES; ++i) pass(lines[i], out[i] - sum * (2.0f / LINES) + (i % 3 ? in : -in) * 0.5f);
    left += wetLeft * level;
    right += wetRight * level;
}

// The extra sample keeps the lines from being empty. `toRight` takes its length from `toLeft`,
// which must therefore be declared first.
Echo::Echo(const EchoSettings& settings)
    : toLeft(size_t(settings.time * SAMPLES_PER_SECOND) + 1), toRight(toLeft.size()),
      feedback(settings.feedback), level(fromDecibel(settings.level)) {
    dullLeft.set(settings.low, 0.6), dullRight.set(settings.low, 0.6);
}

void Echo::step(float& left, float& right) {
    float l = dullLeft.low(toLeft[at]), r = dullRight.low(toRight[at]);
    // Feedback counts once per round through both sides: at 0.5 the third and fourth repeats have
    // half the level of the first two, apart from the dulling.
    toLeft[at] = (left + right) * 0.5f + r * feedback;
    toRight[at] = l; // the first repeat comes from the left, the next from the right
    at = (at + 1) % toLeft.size();
    left += (l + r * 0.3f) * level;
    right += (r + l * 0.3f) * level;
}

namespace {
// Mixes a sound with the part of it that lies above a frequency.
struct Split {
    // Filters remember their past, so each side needs its own.
    Filter leftSide, rightSide;
    float all, above;
    Split(double hertz, float all, float above) : all(all), above(above) {
        leftSide.set(hertz, 0.7), rightSide.set(hertz, 0.7);
    }
    void step(float& left, float& right) {
        left = all * left + above * leftSide.high(left);
        right = all * right + above * rightSide.high(right);
    }
};
struct Dull {
    Filter leftSide, rightSide;
    explicit Dull(double hertz) { leftSide.set(hertz, 0.7), rightSide.set(hertz, 0.7); }
    void step(float& left, float& right) { left = leftSide.low(left), right = rightSide.low(right); }
};
// Limits loud samples: linear up to KNEE, then ever flatter towards 0.89.
float bend(float in) {
    // At the knee both parts have slope 1, so no edge is heard. A sample of 1.0 comes out as about
    // 0.855.
    constexpr float KNEE = 0.6f, HEADROOM = 0.89f - KNEE;
    float size = std::abs(in);
    return size <= KNEE ? in : std::copysign(KNEE + HEADROOM * std::tanh((size - KNEE) / HEADROOM), in);
}
} // namespace

// A loop plays its last half second through the filter first, so that its seam doesn't click;
// other tapes keep their length.
void cutBelow(Tape& tape, double hertz) { through(tape, Split(hertz, 0, 1), tape.ring ? 0.5 : 0); }
void cutAbove(Tape& tape, double hertz) { through(tape, Dull(hertz), tape.ring ? 0.5 : 0); }
void lift(Tape& tape, double hertz, double decibels) {
    // The original stays whole and gain less one of the high part is added, which brings that part
    // to the full gain.
    through(tape, Split(hertz, 1, float(fromDecibel(decibels)) - 1), tape.ring ? 0.1 : 0);
}

void amplify(Tape& tape, double gain) {
    for (auto* side : {&tape.left, &tape.right})
        for (float& sample : *side) sample = bend(sample * gain);
}

void level(Tape& tape, double loudness) { amplify(tape, fromDecibel(loudness - loudnessOf(tape))); }

void trim(Tape& tape, double seconds) {
    float peak = 0;
    for (size_t i = 0; i < tape.size(); ++i)
        peak = std::max({peak, std::abs(tape.left[i]), std::abs(tape.right[i])});
    size_t end = tape.size(), wanted = size_t(seconds * SAMPLES_PER_SECOND), fade = SAMPLES_PER_SECOND / 50;
    // A silent tape keeps its length, as 0 isn't less than 0.
    while (end > 0 && std::max(std::abs(tape.left[end - 1]), std::abs(tape.right[end - 1])) < peak * 0.001f)
        --end;
    // Zero means no limit, and a shorter sound isn't stretched. Cut to 2 seconds, a sound fades
    // during the last one.
    if (wanted > 0 && wanted < end) end = wanted, fade = wanted / 2;
    tape.resize(end);
    // Keeps the index below from passing the start of a very short tape.
    fade = std::min(fade, end);
    for (size_t i = 0; i < fade; ++i) {
        // Counts back from the end: the last sample gets 0, earlier ones rise towards 1.
        float gain = float(0.5 - 0.5 * std::cos(M_PI * double(i) / double(fade)));
        tape.left[end - 1 - i] *= gain, tape.right[end - 1 - i] *= gain;
    }
}
