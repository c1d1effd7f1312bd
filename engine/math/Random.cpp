#include "engine/math/Random.h"
#include "engine/math/Hash.h"
#include <bit>
#include <cstdlib>

#pragma STDC FP_CONTRACT OFF // some processors would multiply and add in one go and round differently

// DICE=3 in the environment gives every stream and every noise another start.
uint64_t otherDice() {
    static const char* wanted = std::getenv("DICE");
    static const uint64_t other = wanted && std::atoi(wanted) ? scrambled(std::atoi(wanted)) : 0;
    return other;
}

void Random::setSeed(uint64_t seed) {
    seed_ = seed;
    state_ = scrambled(seed ^ otherDice()); // neighbouring ids must not begin alike
}

// A plain congruential step; what comes out is its high bits, folded and turned by the highest five.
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

// The sum of twelve dice is as good as normal, and needs no logarithm, which machines round differently.
double Random::normal(double mean, double deviation) {
    double sum = -6;
    for (int i = 0; i < 12; ++i) sum += real();
    return mean + deviation * sum;
}
