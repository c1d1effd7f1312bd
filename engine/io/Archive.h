// Reads a folder or .zip from other people, such as a mod, into memory. Refuses paths that lead out of it,
// links, and more files or bytes than allowed.
#pragma once
#include "engine/core/Value.h"
#include <map>
#include <string>

struct Archive {
    enum class Fault : uint8_t { None, Unreadable, LeadsOut, Link, TooLarge };
    Fault fault = Fault::None;
    std::string where;                  // the file that caused the fault
    std::map<std::string, Bytes> files; // contents by path; empty after a fault

    static Archive read(const std::string& path, size_t mostBytes, size_t mostFiles = 5000);
};
