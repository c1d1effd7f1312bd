#include "engine/math/Random.h"
#include "engine/math/Hash.h"
#include <bit>
#include <cstdlib>

#pragma STDC FP_CONTRACT OFF // fused operations round differently, so machines would get different results

uint64_t otherDice() {
    static const char* wanted = std::getenv("DICE");
    static const uint64_t other = wanted && std::atoi(wanted) ? scrambled(std::atoi(wanted)) : 0;
    return other;
}

void Random::setSeed(uint64_t seed) {
    seed_ = seed;
    state_ = scrambled(seed ^ otherDice()); // scrambled, as similar seeds would begin with similar numbers
}

// The PCG generator: a linear congruential step, whose upper bits are mixed by a rotation.
uint32_t Random::whole() {
    uint64_t old = state_;
    state_ = old * 6364136223846793005 + 1442695040888963407;
    return std::rotr(uint32_t((old >> 18 ^ old) >> 27), int(old >> 59));
}

int Random::whole(int from, int to) {
    if (from > to) std::swap(from, to);
    uint64_t count = uint64_t(int64_t(to) - from + 1);
    return int(from + int64_t(whole() * count >> 32));
}

double Random::real() { return whole() / 4294967296.0; }

double Random::real(double a, double b) { return a + (b - a) * real(); }

// Adds twelve random numbers, which is nearly a normal distribution. The exact formula needs a logarithm,
// which machines round differently.
double Random::normal(double mean, double deviation) {
    double sum = -6;
    for (int i = 0; i < 12; ++i) sum += real();
    return mean + deviation * sum;
}
