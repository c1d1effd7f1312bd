// The colours of the two teams in a versus run, and whether a team takes no more players. The loadout's
// modeConfig stores both, so that players who join later get them too.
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
