// Random numbers that are the same on every machine for the same seed. Each call draws one number (`normal`
// twelve). If peers must agree, write each draw as a statement of its own: C++ doesn't define the order in
// which the arguments of a call are evaluated.
#pragma once
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <type_traits>

// A number that is part of every seed, so that tests run with the environment variable DICE get other random
// numbers and other noise; 0 without it. `42 ^ otherDice()` is a seed that gives the same numbers with any
// DICE.
uint64_t otherDice();

class Random {
public:
    explicit Random(uint64_t seed = 0) { setSeed(seed); }

    // To continue the same numbers elsewhere, copy the seed first and then the state, as setting the seed
    // resets the state.
    uint64_t seed() const { return seed_; }
    void setSeed(uint64_t seed);
    uint64_t state() const { return state_; }
    void setState(uint64_t state) { state_ = state; }

    uint32_t whole();                // 0 to 2^32 - 1
    int whole(int from, int to);     // both ends included, in either order
    double real();                   // 0 <= x < 1
    double real(double a, double b); // between a and b, whichever is larger
    bool chance(double probability) { return real() < probability; }
    double normal(double mean = 0, double deviation = 1); // never more than six deviations off

    // A copy of a random entry; an empty list gives an empty value.
    template <class List> auto pick(const List& list) {
        using Entry = std::decay_t<decltype(list[0])>;
        return std::empty(list) ? Entry() : Entry(list[whole(0, int(std::size(list)) - 1)]);
    }
    template <class Entry> Entry pick(std::initializer_list<Entry> list) {
        return list.begin()[whole(0, int(list.size()) - 1)];
    }

private:
    uint64_t seed_ = 0, state_ = 0;
};
