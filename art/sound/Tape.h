// Stereo samples onto which sounds are played.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string_view>
#include <vector>

constexpr int SAMPLES_PER_SECOND = 48000;

// A tape grows when something is played onto it. A ring keeps its length instead, as it is a loop: what runs
// past its end goes on at its start.
struct Tape {
    std::vector<float> left, right;
    bool ring = false;

    Tape() = default;
    Tape(size_t samples, bool ring) : left(samples), right(samples), ring(ring) {}

    size_t size() const { return left.size(); }
    void resize(size_t samples) { left.resize(samples), right.resize(samples); }
    void silence() { std::ranges::fill(left, 0.0f), std::ranges::fill(right, 0.0f); }
    // Adds samples to those on the tape, beginning at the sample `from`.
    template <class Sample>
    void add(size_t from, const Sample* l, const Sample* r, size_t count, double gain = 1) {
        if (!ring && from + count > size()) resize(from + count);
        for (size_t i = 0, at = from % std::max<size_t>(size(), 1); i < count; ++i) {
            left[at] += float(l[i] * gain);
            right[at] += float(r[i] * gain);
            if (++at == size()) at = 0;
        }
    }
    void add(const Tape& other, double gain = 1) {
        add(0, other.left.data(), other.right.data(), other.size(), gain);
    }
};

// Random numbers that are the same on every machine, so that a recipe always gives the same sound.
class Chance {
public:
    explicit Chance(uint64_t seed) : state(seed * 0x9E3779B97F4A7C15ull + 1) {}
    uint64_t next() {
        uint64_t z = state += 0x9E3779B97F4A7C15ull;
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ull;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBull;
        return z ^ (z >> 31);
    }
    double unit() { return double(next() >> 11) / double(1ull << 53); } // 0 to 1
    double both() { return unit() * 2 - 1; }                            // -1 to 1

private:
    uint64_t state;
};

inline uint64_t hashOf(std::string_view text, uint64_t hash = 0xCBF29CE484222325ull) {
    for (unsigned char letter : text) hash = (hash ^ letter) * 0x100000001B3ull;
    return hash;
}

inline double fraction(double x) {
    x -= double(int64_t(x));
    return x < 0 ? x + 1 : x;
}

// The sine of a share of a turn, 0 to 1. It comes from a table, as computing it would take most of the
// composer's time.
inline double sine(double turn) {
    constexpr int STEPS = 4096;
    static const auto table = [] {
        std::vector<double> table(STEPS + 2); // rounding may reach a whole turn
        for (int i = 0; i < STEPS + 2; ++i) table[i] = std::sin(2 * M_PI * i / STEPS);
        return table;
    }();
    double at = turn * STEPS;
    int i = int(at);
    return table[i] + (table[i + 1] - table[i]) * (at - i);
}

inline double fromDecibel(double db) { return std::pow(10, db / 20); }
inline double toDecibel(double gain) { return 20 * std::log10(gain + 1e-12); }
