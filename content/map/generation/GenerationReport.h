// The generator's report, with a line for each entry. A single error makes the whole generation fail.
#pragma once
#include "engine/core/Text.h"
#include <chrono>

struct GenerationReport {
    std::string text;
    bool containsError = false;

    void log(std::string_view line) { text.append(line) += '\n'; }
    void error(std::string_view line) {
        containsError = true;
        log(line);
    }

    // Timers can be nested: the newest one is stopped first.
    void startTimer(std::string_view name) { timers.push_back({std::string(name), Clock::now()}); }
    void endTimer() {
        auto took = std::chrono::duration_cast<std::chrono::microseconds>(Clock::now() - timers.back().start);
        std::string dashes(3 * timers.size(), '-');
        log(formatted("%s took %sms for %s", dashes, double(took.count()) / 1000, timers.back().name));
        timers.pop_back();
    }
    template <class Work> void timed(std::string_view name, Work work) {
        startTimer(name);
        work();
        endTimer();
    }

private:
    using Clock = std::chrono::steady_clock;
    struct Timer {
        std::string name;
        Clock::time_point start;
    };
    std::vector<Timer> timers;
};
