/*
 * Builds the path of a mode's scene from its id and supplies the regular preparation of runs as
 * the default.
 */
#include "game/GameMode.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"

std::string GameMode::sceneOf(const std::string& id) {
    return "content/gamemode/" + id + "/" + upperCamel(id);
}
void GameMode::prepareRun(LevelStartData& startData) { GameWorld->prepareRegularLevelStart(startData); }
