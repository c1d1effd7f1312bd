// Effects that change a finished sound: filters, echoes, reverberation and loudness.
#pragma once
#include "art/sound/Recipe.h"
#include "art/sound/Tape.h"
#include <array>

// A filter that lets through what is lower or higher than a frequency, or near it. The frequency may change
// while the sound plays.
class Filter {
public:
    void set(double hertz, double q) {
        if (hertz == lastHertz) return; // most frequencies never change
        lastHertz = hertz;
        g = std::tan(M_PI * std::min(hertz, SAMPLES_PER_SECOND * 0.45) / SAMPLES_PER_SECOND);
        k = 1 / q;
        a = 1 / (1 + g * (g + k));
    }
    float low(float in) { return step(in), lowPart; }
    float high(float in) { return step(in), in - k * bandPart - lowPart; }
    float band(float in) { return step(in), k * bandPart; }

private:
    void step(float in) {
        double v = in - second;
        bandPart = a * (first + g * v);
        lowPart = second + g * bandPart;
        first = 2 * bandPart - first;
        second = 2 * lowPart - second;
    }
    double lastHertz = 0, g = 0, k = 1, a = 1, first = 0, second = 0, bandPart = 0, lowPart = 0;
};

inline float saturate(float in, double drive) {
    return drive > 0 ? float(std::tanh(in * drive) / std::tanh(drive)) : in;
}

// The reverberation of a room, made of sixteen echoes that feed one another, so that no single one is heard.
class Room {
public:
    explicit Room(const RoomSettings& settings);
    void step(float& left, float& right);

private:
    static constexpr int LINES = 16;
    struct Delay {
        std::vector<float> samples;
        size_t at = 0;
        float damped = 0;
    };
    std::array<Delay, LINES> lines;
    std::array<Delay, 4> diffusers;
    Delay early;
    std::array<float, LINES> gains;
    float damping, level;
};

// An echo whose repeats change sides and grow duller.
class Echo {
public:
    explicit Echo(const EchoSettings& settings);
    void step(float& left, float& right);

private:
    std::vector<float> toLeft, toRight;
    size_t at = 0;
    Filter dullLeft, dullRight;
    float feedback, level;
};

// Runs the tape through an effect that rings on for `tail` seconds. If the tape is a loop, the effect first
// hears the last `tail` seconds, so that the start sounds as if the loop had been playing before.
template <class Effect> void through(Tape& tape, Effect effect, double tail) {
    const size_t samples = size_t(tail * SAMPLES_PER_SECOND);
    if (!tape.ring) tape.resize(tape.size() + samples);
    const size_t size = tape.size();
    if (tape.ring)
        for (size_t before = samples; before > 0; --before) {
            size_t i = (size - before % size) % size;
            float left = tape.left[i], right = tape.right[i];
            effect.step(left, right);
        }
    for (size_t i = 0; i < size; ++i) effect.step(tape.left[i], tape.right[i]);
}

void cutBelow(Tape& tape, double hertz);
void cutAbove(Tape& tape, double hertz);
void lift(Tape& tape, double hertz, double decibels); // makes all frequencies above `hertz` louder
// Gives the tape this loudness, measured by `loudnessOf`. Peaks that wouldn't fit are rounded, never clipped.
void level(Tape& tape, double loudness);
void amplify(Tape& tape, double gain);
// Ends the sound where it can't be heard any more, or fades it out to the given length.
void trim(Tape& tape, double seconds = 0);
