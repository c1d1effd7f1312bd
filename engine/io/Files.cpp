/*
 * Reads and changes files below a folder. The methods of `Folder` turn a relative path into a full
 * one with `fullPath`, where an empty string means refused; those that change something then ask
 * `mayWrite`, which makes an error of that empty string or of a read-only folder. Reading goes
 * through `readWhole` and writing contents through `replace`, whose temporary files
 * `clearLeftovers` removes once their process is gone. `Files` sets up the folders that a program
 * uses.
 */
#include "engine/io/Leftovers.h"
#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// Call it right after the failure, as a later library call may change errno.
FileError lastError() { return {errno, std::generic_category()}; }

template <class Whole> std::optional<Whole> readWhole(const std::string& path, FileError* error) {
    FileError ignored;
    FileError& why = error ? *error : ignored;
    why.clear();
    FILE* file = path.empty() ? nullptr : std::fopen(path.c_str(), "rb");
    if (!file) {
        why = path.empty() ? std::make_error_code(std::errc::permission_denied) : lastError();
        return {};
    }
    // Makes room for one byte more than the file has, so that the end is found without enlarging the buffer.
    FileError sizeUnknown;
    auto size = fs::file_size(path, sizeUnknown);
    Whole whole;
    whole.resize(sizeUnknown ? 4096 : size_t(size) + 1);
    size_t have = 0;
    // With a file of 10 bytes the buffer has 11: the first read brings 10, the second asks for the
    // remaining one and gets 0, which ends the loop.
    while (size_t got = std::fread(whole.data() + have, 1, whole.size() - have, file)) {
        have += got;
        if (have == whole.size()) whole.resize(have * 2);
    }
    // `fread` also stops short on an error, so this tells it from the end of the file, before
    // `fclose` can change errno.
    if (std::ferror(file)) why = lastError();
    std::fclose(file);
    if (why) return {};
    whole.resize(have);
    return whole;
}

// Writes a hidden file beside the target and then renames it to the target. So the old or the new file stays
// complete, usually even after a power failure.
FileError replace(const std::string& target, auto write) {
    FileError error;
    if (fs::is_directory(target, error)) return std::make_error_code(std::errc::is_a_directory);
    fs::path path = target;
    std::string beside;
    FILE* file = nullptr;
    for (int i = 0; !file; ++i) { // other threads or programs may be writing the same file
        std::string name =
            "." + path.filename().string() + "." + std::to_string(getpid()) + "-" + std::to_string(i);
        beside = (path.parent_path() / name).string();
        // The "x" makes opening fail if the file exists, and then the next number is tried. For
        // "saves/a.txt", process 42 tries "saves/.a.txt.42-0", then "saves/.a.txt.42-1". It has to
        // be the same folder because a rename can't cross file systems.
        file = std::fopen(beside.c_str(), "wbx");
        if (!file && errno != EEXIST) return lastError();
    }
    error = write(file);
    // Buffered data may be written only here, so a full disk can show up as late as this.
    if (std::fclose(file) != 0 && !error) error = lastError();
    if (!error) fs::rename(beside, target, error);
    if (error) std::remove(beside.c_str());
    return error;
}

} // namespace

// Both "" and "a/.." give the folder itself, "a/../b" gives "b" in it, and "../b" is refused. A
// null character is refused because C functions would end the path there.
std::string Folder::fullPath(std::string_view path) const {
    fs::path normal = fs::path(path).lexically_normal();
    if (top.empty() || normal.is_absolute() || path.find('\0') != path.npos) return "";
    if (!normal.empty() && *normal.begin() == "..") return "";
    return normal.empty() || normal == "." ? top : (top / normal).string();
}
FileError Folder::mayWrite(const std::string& path) const {
    if (path.empty()) return std::make_error_code(std::errc::permission_denied);
    return readOnly ? std::make_error_code(std::errc::read_only_file_system) : FileError();
}

bool Folder::exists(std::string_view path) const {
    FileError error;
    std::string full = fullPath(path);
    return !full.empty() && fs::exists(full, error);
}
bool Folder::isFolder(std::string_view path) const {
    FileError error;
    std::string full = fullPath(path);
    return !full.empty() && fs::is_directory(full, error);
}
// A refused or unreadable path gives an empty list. Hidden names are left out, and with them the
// temporary files of `replace`.
std::vector<std::string> Folder::list(std::string_view path) const {
    std::vector<std::string> names;
    FileError error;
    for (fs::directory_iterator entry(fullPath(path), error), end; !error && entry != end;
         entry.increment(error))
        if (auto name = entry->path().filename().string(); !name.starts_with('.')) names.push_back(name);
    std::sort(names.begin(), names.end());
    return names;
}
std::string Folder::withEnding(std::string_view path, std::initializer_list<std::string_view> endings) const {
    for (auto ending : endings)
        if (auto whole = std::string(path).append(ending); exists(whole)) return whole;
    return "";
}

std::optional<std::string> Folder::readText(std::string_view path, FileError* error) const {
    return readWhole<std::string>(fullPath(path), error);
}
std::optional<Bytes> Folder::readBytes(std::string_view path, FileError* error) const {
    return readWhole<Bytes>(fullPath(path), error);
}

FileError Folder::writeText(std::string_view path, std::string_view text) const {
    return writeBytes(path, {reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}
FileError Folder::writeBytes(std::string_view path, std::span<const uint8_t> bytes) const {
    std::string full = fullPath(path);
    if (auto error = mayWrite(full)) return error;
    return replace(full, [&](FILE* file) {
        return std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size() ? FileError() : lastError();
    });
}
FileError Folder::makeFolder(std::string_view path) const {
    std::string full = fullPath(path);
    auto error = mayWrite(full);
    if (!error) fs::create_directories(full, error);
    return error;
}
// Both ends must be writable, as the source disappears. An existing file at the target is
// replaced.
FileError Folder::move(std::string_view from, std::string_view to) const {
    std::string source = fullPath(from), target = fullPath(to);
    auto error = mayWrite(source);
    if (!error) error = mayWrite(target);
    if (!error) fs::rename(source, target, error);
    return error;
}
FileError Folder::copy(std::string_view from, std::string_view to) const {
    FileError error;
    auto whole = readBytes(from, &error);
    return whole ? writeBytes(to, *whole) : error;
}
FileError Folder::remove(std::string_view path) const {
    std::string full = fullPath(path);
    auto error = mayWrite(full);
    // `fs::remove` returns false without an error if nothing was there; this makes it one.
    if (!error && !fs::remove(full, error) && !error)
        error = std::make_error_code(std::errc::no_such_file_or_directory);
    return error;
}

// The temporary files of `replace` are called ".NAME.PROCESS-NUMBER".
void clearLeftovers(const Folder& folder, std::string_view path) {
    FileError error;
    std::vector<fs::path> dead;
    for (fs::directory_iterator entry(folder.fullPath(path), error), end; !error && entry != end;
         entry.increment(error)) {
        // For ".a.txt.42-0" the extension is ".42-0"; `atoi` starts after the dot and stops at the
        // hyphen, which gives 42.
        std::string name = entry->path().filename().string(), writer = entry->path().extension().string();
        int process = writer.empty() ? 0 : std::atoi(writer.c_str() + 1);
        bool isOne = name.starts_with('.') && process > 0 && writer.find('-') != writer.npos;
        // Signal 0 is not delivered, it only asks whether the process exists. A lack of permission
        // means that it does, so the file stays. Removal waits until the loop is over, to leave
        // the folder unchanged while it is listed.
        if (isOne && kill(process, 0) != 0 && errno == ESRCH) dead.push_back(entry->path());
    }
    for (auto& file : dead) fs::remove(file, error);
}

Files Files::usual(std::string gameFolder, std::string_view name) {
    auto named = [](const char* variable) {
        return std::string(std::getenv(variable) ? std::getenv(variable) : "");
    };
    std::string data = named("XDG_DATA_HOME");
    if (!data.starts_with('/')) data = named("HOME") + "/.local/share";
    Folder player(data + "/" + std::string(name));
    // An empty path means the top folder itself, so this creates it together with missing parents.
    player.makeFolder("");
    FileError error;
    return {Folder(std::move(gameFolder), true), player, Folder(fs::current_path(error).string()), {}};
}

// A program at /p/build/check/run gets /p/build/check as the folder `made` and /p as its game
// folder.
Files Files::besideProgram(std::string_view name) {
    FileError error;
    fs::path build = fs::read_symlink("/proc/self/exe", error).parent_path(); // such as PROJECT/build/check
    Files files = usual(build.parent_path().parent_path().string(), name);
    files.made = Folder(build.string(), true);
    return files;
}
