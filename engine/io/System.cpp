#include "engine/io/System.h"
#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <system_error>
#include <thread>
#include <unistd.h>

namespace {

// Finds the file's first line that begins with `key`, such as "model name : x86", and returns what stands
// after `mark`.
std::string entryOf(const char* file, std::string_view key, char mark) {
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);) {
        size_t at = line.find(mark);
        if (!line.starts_with(key) || at == line.npos) continue;
        line.erase(0, at + 1);
        std::erase(line, '"');
        return line.substr(std::min(line.find_first_not_of(' '), line.size()));
    }
    return "";
}

std::string language() {
    for (auto variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* set = std::getenv(variable); set && *set) {
            std::string name = set;
            name.resize(std::min(name.find_first_of(".@"), name.size()));
            return name == "C" || name == "POSIX" ? "en" : name;
        }
    return "en";
}

} // namespace

SystemInfo systemInfo() {
    utsname kernel{};
    uname(&kernel);
    return {
        .name = kernel.sysname,
        .version = entryOf("/etc/os-release", "PRETTY_NAME", '='),
        .processor = entryOf("/proc/cpuinfo", "model name", ':'),
        .cores = std::max(1, int(std::thread::hardware_concurrency())),
        .memory = int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE),
        .language = language(),
    };
}

// Opens a file or address with the desktop's program. No shell is used, so the target can't run commands.
static bool openOnDesktop(std::string target) {
    std::string opener = "xdg-open";
    char* arguments[] = {opener.data(), target.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, opener.c_str(), nullptr, nullptr, arguments, environ) != 0) return false;
    try { // a thread waits for xdg-open to end, which may run as long as the browser
        std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    } catch (const std::system_error&) {
    }
    return true;
}

bool openWebAddress(std::string_view address) {
    bool isWeb = address.starts_with("https://") || address.starts_with("http://");
    if (!isWeb || std::any_of(address.begin(), address.end(), [](char c) { return uint8_t(c) <= ' '; }))
        return false;
    return openOnDesktop(std::string(address));
}
bool showInFolder(const std::string& path) {
    std::error_code error;
    auto whole = std::filesystem::absolute(path, error);
    if (error || !std::filesystem::exists(whole, error)) return false;
    return openOnDesktop(
        (std::filesystem::is_directory(whole, error) ? whole : whole.parent_path()).string());
}
