/*
 * Runs the benches by name and prints each of their figures next to its goal. Bench objects enter
 * their function in a map, and main() takes the names from the command line, or all if there are
 * none. Each function runs in a child process, where atMost() and atLeast() count missed goals;
 * the exit status carries the result back, as the parent's own count stays zero. A replaced
 * operator new counts the allocations of each thread for allocated().
 */
#include "benches/Bench.h"
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace {
// Built on first use, as Bench objects in other files may be constructed before the statics of
// this one.
std::map<std::string_view, void (*)()>& subjects() {
    static std::map<std::string_view, void (*)()> all;
    return all;
}

int shortOnes = 0;

void line(std::string_view name, double value, std::string_view unit, const char* sign, double goal,
          bool ok) {
    std::string both = std::string(value < 100 ? "%.3g " : "%.0f ") + std::string(unit);
    char text[80];
    std::snprintf(text, sizeof text, both.c_str(), value);
    std::printf("%-44.*s %16s   %s %-8g %s\n", int(name.size()), name.data(), text, sign, goal,
                ok ? "ok" : "short");
    std::fflush(stdout);
    shortOnes += !ok;
}
} // namespace

static thread_local size_t allocations; // shared by all threads, it would slow them down
size_t allocated() { return allocations; }
void* operator new(size_t size) {
    ++allocations;
    return std::malloc(size);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

double megabytes() {
    std::ifstream file("/proc/self/status");
    // The line gives kilobytes: 20480 kB becomes 20.
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("VmRSS:")) return std::stod(line.substr(6)) / 1024;
    return 0;
}

Bench::Bench(std::string_view name, void (*run)()) { subjects()[name] = run; }

void atMost(std::string_view name, double value, std::string_view unit, double goal) {
    line(name, value, unit, "<=", goal, value <= goal);
}
void atLeast(std::string_view name, double value, std::string_view unit, double goal) {
    line(name, value, unit, ">=", goal, value >= goal);
}

// Each bench runs in a process of its own, as the memory that others leave would change its figures.
static bool fallsShort(void (*measure)()) {
    pid_t own = fork();
    if (own == 0) {
        measure();
        // Needed because _exit() doesn't write out buffered text.
        std::fflush(stdout);
        _exit(shortOnes > 0);
    }
    int status = 0;
    waitpid(own, &status, 0);
    // Also true for a child that a signal ended, as after abort().
    return status != 0;
}

int main(int count, char** arguments) {
    std::vector<std::string_view> names(arguments + 1, arguments + count);
    if (names.empty())
        for (auto& [name, run] : subjects()) names.push_back(name);
    bool anyShort = false;
    for (auto name : names) {
        auto found = subjects().find(name);
        if (found == subjects().end()) {
            std::fprintf(stderr, "nothing is measured under the name %.*s\n", int(name.size()), name.data());
            return 2;
        }
        // With |= the later benches still run after one falls short.
        anyShort |= fallsShort(found->second);
    }
    return anyShort;
}
