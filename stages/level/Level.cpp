#include "stages/level/Level.h"
#include "stages/loadout/data/Loadout.h"

REGISTER(LevelService, c) {}

void LevelService::onBuilt() { loadout = Loadout::empty(); }
int LevelService::difficulty(std::string_view teamId) const {
    auto found = loadout->difficultyByTeamId.find(teamId);
    return found == loadout->difficultyByTeamId.end() ? 0 : found->second;
}
