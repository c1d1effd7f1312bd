// What the game asks of the operating system: facts about the machine, and opening pages and folders.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

struct SystemInfo {
    std::string name;      // "Linux"
    std::string version;   // "Debian GNU/Linux 12 (bookworm)"
    std::string processor; // "" if unknown
    int cores = 1;
    int64_t memory = 0;   // bytes
    std::string language; // "en", "de_AT"
};
SystemInfo systemInfo();

// Opens a page in the player's browser. False if the address isn't http or https, or xdg-open is missing.
bool openWebAddress(std::string_view address);

// Shows a folder, or the folder of a file, in the desktop's file manager. False if the path doesn't exist, or
// xdg-open is missing.
bool showInFolder(const std::string& path);
