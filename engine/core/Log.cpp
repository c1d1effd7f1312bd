/*
 * Prints a line and passes it to the listener under one lock, which also guards the settings and
 * the error count, so a slow listener holds up other threads that log.
 */
#include "engine/core/Log.h"
#include <cstdio>

void Log::write(Level level, std::string_view line) {
    std::lock_guard lock(busy);
    if (level == Level::Error) ++errorCount;
    if (prints) {
        // Joined first, so text and line break go out in one write.
        std::string whole(line);
        whole += '\n';
        FILE* out = level == Level::Error ? stderr : stdout;
        std::fwrite(whole.data(), 1, whole.size(), out);
        std::fflush(out);
    }
    if (auto hears = listener) hears(level, line); // a copy, as the listener may set another one
}

void Log::listen(Listener newListener, bool alone) {
    std::lock_guard lock(busy);
    listener = std::move(newListener);
    prints = !alone;
}

int Log::errors() const {
    std::lock_guard lock(busy);
    return errorCount;
}
