#include "stages/level/LevelTarrowSpawner.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

REGISTER(LevelTarrowSpawner, c) {}

// The Tarrow of a player who comes back gets its worn gadgets again, on all machines.
void LevelTarrowSpawner::dress(Tarrow* tarrow) {
    constexpr std::string_view ZOOM_PROPERTY = ".tarrow.zoominmine"; // a helmet from a cave sets it, too
    if (Network->isServer() && !Data->has(tarrow->playerId, ZOOM_PROPERTY))
        Data->apply(tarrow->playerId, ZOOM_PROPERTY, 4);
    for (auto& id : GameWorld->addedGadgetIds[tarrow->teamId]) {
        size_t dot = id.find('.');
        if (dot == id.npos || id.substr(0, dot) != tarrow->playerId) continue;
        auto bought = GameWorld->upgrades.find(id);
        if (auto scene = bought ? (*bought)->sceneOf(SUIT) : nullptr) tarrow->addAddition(makeScene(*scene));
    }
}
