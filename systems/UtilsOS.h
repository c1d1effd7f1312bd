// The command line and folders.
#pragma once
#include "engine/scene/Program.h"

struct UtilsOS {
    static bool has_startup_argument(std::string_view inArg) { return Program::current->hasArgument(inArg); }
    // Makes a folder in the player's own folder.
    static void ensure_dir_exists(std::string_view path) {
        Program::current->settings.files.player.makeFolder(path);
    }
};
