// What is kept in the player's folder.
#pragma once
#include <string_view>

struct SaveGame {
    static constexpr std::string_view DEV_STATE_FILE = "dev.txt";
};
