// Files that only open with a pass phrase and tell when a byte of them has changed (AES-256-GCM).
#pragma once
#include "engine/io/Files.h"

enum class SealFault : uint8_t {
    None,
    Missing, // no such file
    Damaged, // changed, cut short, no sealed file at all, or another phrase
    Other,   // it is there but can't be read
};
struct Unsealed {
    SealFault fault = SealFault::None;
    std::string text; // empty with any fault
};

FileError writeSealed(const Folder& folder, std::string_view path, std::string_view text,
                      std::string_view phrase);
Unsealed readSealed(const Folder& folder, std::string_view path, std::string_view phrase);

// The form of earlier versions is still read, never written. It has no check of its own: a wrong phrase or
// changed bytes give a text without sense.
Unsealed readOldSealed(const Folder& folder, std::string_view path, std::string_view phrase);
