// The machine and its desktop.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

struct SystemInfo {
    std::string name;      // "Linux"
    std::string version;   // "Debian GNU/Linux 12 (bookworm)"
    std::string processor; // "" if it can't be told
    int cores = 1;
    int64_t memory = 0;   // bytes
    std::string language; // "en", "de_AT"
};
SystemInfo systemInfo();

// In the player's browser. False for anything but http and https, and if nothing can open it.
bool openWebAddress(std::string_view address);

// The folder, or the one that holds the file, in the desktop's own window. False if there is none.
bool showInFolder(const std::string& path);
