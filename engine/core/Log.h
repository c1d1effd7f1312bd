// Where lines go: information and warnings to the output, errors to the error output.
// May be called from any thread; each line comes out whole.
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

    // Hears every line, one at a time, on the thread that wrote it. With `alone` nothing is printed:
    // a test that provokes errors keeps its output clean.
    void listen(Listener listener, bool alone = false);
    int errors() const; // written so far

private:
    mutable std::recursive_mutex busy; // a listener may write lines too
    Listener listener;
    bool prints = true;
    int errorCount = 0;
};
