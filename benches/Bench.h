// Benches measure what the game costs. A BENCH measures one subject, and `./bench mine` runs the one with the
// name `mine`:
//   BENCH(mine) {
//       atMost("a huge map", milliseconds([] { generate("regular-huge"); }), "ms", 200);
//   }
// If a figure would depend on the machine's speed, measure a reference beside it, and give a ratio:
//       atMost("twice the cells", twice / once, "times", 2.3);
#pragma once
#include <algorithm>
#include <chrono>
#include <string_view>

// `atMost` and `atLeast` print a line: name, value with unit, goal, and "ok" or "short".
void atMost(std::string_view name, double value, std::string_view unit, double goal);
void atLeast(std::string_view name, double value, std::string_view unit, double goal);

// The time of the fastest run, as other programs slow some runs down.
template <class Work> double milliseconds(Work work, int runs = 5) {
    double best = 1e300;
    while (runs-- > 0) {
        auto start = std::chrono::steady_clock::now();
        work();
        std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
        best = std::min(best, took.count());
    }
    return best;
}

// Number of memory allocations that this thread has made so far.
size_t allocated();
size_t allocationsOf(const auto& work) {
    size_t before = allocated();
    work();
    return allocated() - before;
}

double megabytes(); // memory that the program holds

struct Bench {
    Bench(std::string_view name, void (*run)());
};
#define BENCH(name)                                                                                          \
    static void measure_##name();                                                                            \
    static const Bench bench_##name(#name, measure_##name);                                                  \
    static void measure_##name()
