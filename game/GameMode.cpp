#include "game/GameMode.h"
#include "engine/core/Text.h"

std::string GameMode::sceneOf(const std::string& id) {
    return "content/gamemode/" + id + "/" + upperCamel(id);
}
