// The folders in which a program reads and writes: `files.player.writeText("options.txt", text)`.
// Paths use '/' and start at the folder's root. A path that leads out of the folder fails.
#pragma once
#include "engine/core/Value.h"
#include <optional>
#include <span>
#include <system_error>

// A FileError converts to false if all went well. Otherwise log its `value()` and `message()`.
using FileError = std::error_code;

class Folder {
public:
    Folder() = default; // a folder without files; writing fails
    explicit Folder(std::string root, bool readOnly = false) : top(std::move(root)), readOnly(readOnly) {}
    const std::string& root() const { return top; }

    bool exists(std::string_view path) const; // a file or a folder
    bool isFolder(std::string_view path) const;
    // The names in a folder, in alphabetical order, without those that begin with a dot.
    std::vector<std::string> list(std::string_view path = "") const;
    // Finds a game file by its path without ending: tries the endings in order. "" if none exists.
    std::string withEnding(std::string_view path, std::initializer_list<std::string_view> endings) const;

    std::optional<std::string> readText(std::string_view path, FileError* error = nullptr) const;
    std::optional<Bytes> readBytes(std::string_view path, FileError* error = nullptr) const;

    // If writing fails half-way, the old file stays as it was.
    FileError writeText(std::string_view path, std::string_view text) const;
    FileError writeBytes(std::string_view path, std::span<const uint8_t> bytes) const;
    FileError makeFolder(std::string_view path) const; // also makes its parent folders; no error if it exists
    FileError move(std::string_view from, std::string_view to) const; // replaces a file that exists
    FileError copy(std::string_view from, std::string_view to) const; // replaces a file that exists
    FileError remove(std::string_view path) const;                    // deletes a file or an empty folder

    // The full path, for other libraries; "" if it leads out of the folder.
    std::string fullPath(std::string_view path) const;

private:
    FileError mayWrite(const std::string& path) const;

    std::string top;
    bool readOnly = false;
};

struct Files {
    Folder game;    // the game's own files, read only
    Folder player;  // settings and saves
    Folder working; // where the program was started
    Folder made;    // pictures and sounds that the build has made, read only

    // The folders of an installed program. Makes the player's folder and calls it `name`.
    static Files usual(std::string gameFolder, std::string_view name);
    // The folders of a program that runs from the build folder inside the project.
    static Files besideProgram(std::string_view name);
};
