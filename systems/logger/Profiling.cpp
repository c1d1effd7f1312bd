/*
 * Adds up the time between start and stop for each id, and logs the sum with the number of starts.
 * An entry is made when its id is first used, and logInfoAll keeps that order. Only stop adds
 * time, so a stopwatch that still runs is logged without its current run.
 */
#include "systems/logger/Profiling.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "systems/logger/Logger.h"
#include <chrono>

REGISTER(ProfilingService, c) {}

namespace {
int64_t now() { // the system's clock, as the program's doesn't advance within a frame
    auto time = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::microseconds>(time).count();
}
} // namespace

ProfilingService::Entry& ProfilingService::getOrCreate(const Value& id) {
    for (auto& [known, entry] : entries)
        if (known == id) return entry;
    // The reference is valid until the next new id, as a growing vector moves its entries.
    return entries.emplace_back(id, Entry()).second;
}

void ProfilingService::start(const Value& id) {
    Entry& entry = getOrCreate(id);
    entry.timestamp = now();
    ++entry.counter;
}
void ProfilingService::stop(const Value& id) {
    Entry& entry = getOrCreate(id);
    entry.elapsed += now() - entry.timestamp;
}
void ProfilingService::logInfo(const Value& id) {
    Entry entry = getOrCreate(id);
    // Microseconds become seconds: 2500000 is 2.5.
    Logger->info(toPlain(id) + ": " + toPlain(double(entry.elapsed) / 1e6) + " sec - " +
                 std::to_string(entry.counter) + " calls");
}
void ProfilingService::stopAndLog(const Value& id) {
    stop(id);
    logInfo(id);
}
void ProfilingService::logInfoAll() {
    Logger->info("--- ALL PROFILERS ---");
    for (size_t i = 0; i < entries.size(); ++i) logInfo(entries[i].first);
    Logger->info("---------------------");
}
