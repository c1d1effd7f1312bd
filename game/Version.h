// The game's version. Raise NETWORK_VERSION whenever a packet changes: only games with the same number can
// play together.
#pragma once
#include <string_view>

struct Version {
    static constexpr std::string_view VERSION = "0.1.0.0";
    static constexpr int NETWORK_VERSION = 2;
#ifdef KOLV_SHA
    static constexpr std::string_view SHA = KOLV_SHA;
#else
    static constexpr std::string_view SHA = "";
#endif
};
