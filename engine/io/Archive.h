// What a folder or a .zip from strangers holds, all of it in memory: no path leads out, no link is followed,
// and what is larger than allowed is not read to its end.
#pragma once
#include "engine/core/Value.h"
#include <map>
#include <string>

struct Archive {
    enum class Fault : uint8_t { None, Unreadable, LeadsOut, Link, TooLarge };
    Fault fault = Fault::None;
    std::string where;                  // the file with the fault
    std::map<std::string, Bytes> files; // by path; none if there is a fault

    static Archive read(const std::string& path, size_t mostBytes, size_t mostFiles = 5000);
};
