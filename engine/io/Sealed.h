// Encrypted files (AES-256-GCM): reading needs the pass phrase and notices any changed byte.
#pragma once
#include "engine/io/Files.h"

enum class SealFault : uint8_t {
    None,
    Missing, // no such file
    Damaged, // changed, cut short, not a sealed file, or a wrong pass phrase
    Other,   // the file exists but can't be read
};
struct Unsealed {
    SealFault fault = SealFault::None;
    std::string text; // empty after any fault
};

FileError writeSealed(const Folder& folder, std::string_view path, std::string_view text,
                      std::string_view phrase);
Unsealed readSealed(const Folder& folder, std::string_view path, std::string_view phrase);

// Reads the format of earlier versions, which isn't written any more. It has no checksum: after a wrong pass
// phrase or a change in the file the text is garbled, mostly without a fault.
Unsealed readOldSealed(const Folder& folder, std::string_view path, std::string_view phrase);
