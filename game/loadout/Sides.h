// How the two sides of a versus run are set up. It stands among the settings of the mode, so whoever comes
// later knows it too.
#pragma once
#include "game/loadout/Loadout.h"

inline std::string sideKey(std::string_view what, std::string_view teamId) {
    return "versus-" + std::string(what) + "-" + std::string(teamId);
}
inline std::string sideColour(const Loadout& loadout, std::string_view teamId) {
    return loadout.modeConfig.get(sideKey("colour", teamId), teamId == "team2" ? "color2" : "color0");
}
inline bool isSideClosed(const Loadout& loadout, std::string_view teamId) {
    return loadout.modeConfig.get(sideKey("closed", teamId), false);
}
