// Writes log lines: information and warnings to stdout, errors to stderr. Any thread may call it; each line
// is written as a whole.
#pragma once
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>

class Log {
public:
    enum class Level : uint8_t { Info, Warning, Error };
    using Listener = std::function<void(Level, std::string_view line)>;

    void info(std::string_view line) { write(Level::Info, line); }
    void warn(std::string_view line) { write(Level::Warning, line); }
    void error(std::string_view line) { write(Level::Error, line); }
    void write(Level level, std::string_view line);

    // Passes every line to the listener, one at a time, on the thread that wrote it. With `alone` nothing is
    // printed, so that a test which provokes errors keeps its output clean.
    void listen(Listener listener, bool alone = false);
    int errors() const; // number of errors written so far

private:
    mutable std::recursive_mutex busy; // a listener may write lines too
    Listener listener;
    bool prints = true;
    int errorCount = 0;
};
