// The command line and folders.
#pragma once
#include "engine/scene/Program.h"

struct UtilsOS {
    static bool hasStartupArgument(std::string_view inArg) { return Program::current->hasArgument(inArg); }
    // Makes a folder in the player's own folder.
    static void ensureDirExists(std::string_view path) {
        Program::current->settings.files.player.makeFolder(path);
    }
};
