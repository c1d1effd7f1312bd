/*
 * Four threads write errors to one log at once, and its listener must get each line complete.
 */
#include "engine/core/Log.h"
#include <doctest/doctest.h>
#include <thread>
#include <vector>

TEST_CASE("a log's listener gets whole lines from every thread") {
    Log log;
    std::vector<std::string> lines;
    // The lambda fills `lines` without a lock, so the log must never run it on two threads at
    // once.
    log.listen([&](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);
    std::vector<std::thread> workers;
    for (int i = 0; i < 4; ++i)
        workers.emplace_back([&] {
            for (int k = 0; k < 100; ++k) log.error("failed to open");
        });
    for (auto& worker : workers) worker.join();
    CHECK(log.errors() == 400);
    CHECK(lines == std::vector<std::string>(400, "failed to open"));
}
