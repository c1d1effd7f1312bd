// The three places where a program reads and writes: `files.player.writeText("options.txt", text)`.
// Paths use '/' and start at the folder's root, which they may not leave.
#pragma once
#include "engine/core/Value.h"
#include <optional>
#include <span>
#include <system_error>

// False when all went well; else `value()` and `message()` are for the log.
using FileError = std::error_code;

class Folder {
public:
    Folder() = default; // nothing is there and nothing can be written
    explicit Folder(std::string root, bool readOnly = false) : top(std::move(root)), readOnly(readOnly) {}
    const std::string& root() const { return top; }

    bool exists(std::string_view path) const; // a file or a folder
    bool isFolder(std::string_view path) const;
    // Sorted names, none that begins with a dot.
    std::vector<std::string> list(std::string_view path = "") const;
    // Game files are named without their ending: the path with the first ending that exists, or "".
    std::string withEnding(std::string_view path, std::initializer_list<std::string_view> endings) const;

    std::optional<std::string> readText(std::string_view path, FileError* error = nullptr) const;
    std::optional<Bytes> readBytes(std::string_view path, FileError* error = nullptr) const;

    // A file is replaced as a whole or, when writing fails half-way, not at all.
    FileError writeText(std::string_view path, std::string_view text) const;
    FileError writeBytes(std::string_view path, std::span<const uint8_t> bytes) const;
    FileError makeFolder(std::string_view path) const; // with those above it; no error if it is there
    FileError move(std::string_view from, std::string_view to) const; // replaces a file
    FileError copy(std::string_view from, std::string_view to) const; // replaces a file
    FileError remove(std::string_view path) const;                    // a file or an empty folder

    std::string fullPath(std::string_view path) const; // for other libraries; "" if it leaves the root

private:
    FileError mayWrite(const std::string& path) const;

    std::string top;
    bool readOnly = false;
};

struct Files {
    Folder game;    // what comes with the program: read only
    Folder player;  // settings and saves
    Folder working; // where the program was started
    Folder made;    // pictures and sounds, made when the program was built

    // The places of an installed program; `name` is that of the player's own folder, which is made.
    static Files usual(std::string gameFolder, std::string_view name);
    // Of a program that runs from its build folder inside the project.
    static Files besideProgram(std::string_view name);
};
