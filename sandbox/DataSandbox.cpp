/*
 * Writes the numbers below a million to one key while this node listens to it, and logs the
 * seconds. measure does so twice, a frame apart, then quits the program.
 */
#include "sandbox/DataSandbox.h"
#include "engine/core/Text.h"
#include <chrono>

REGISTER(DataSandbox, c) {}

Task DataSandbox::measure() {
    writeAll();
    co_await nextFrame();
    writeAll();
    Program::current->quit();
}

void DataSandbox::writeAll() {
    constexpr int WRITES = 1'000'000;
    const std::string key = "team1.kolv.health";
    auto start = std::chrono::steady_clock::now();
    Data->listen(this, key);
    for (int i = 0; i < WRITES; ++i) Data->apply(key, i);
    Data->unlisten(this, key);
    std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    Program::current->log.info(formatted("%.2f", taken.count()));
}
