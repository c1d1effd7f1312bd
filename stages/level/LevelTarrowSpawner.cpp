#include "stages/level/LevelTarrowSpawner.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

REGISTER(LevelTarrowSpawner, c) {}

// A player who comes back gets the suit gadgets again, on all machines.
void LevelTarrowSpawner::dress(Tarrow* tarrow) {
    constexpr std::string_view ZOOM = ".tarrow.zoominmine"; // a gadget may have set another zoom
    if (Network->is_server() && !Data->has(tarrow->playerId, ZOOM)) Data->apply(tarrow->playerId, ZOOM, 4);
    for (auto& id : GameWorld->addedGadgetIds[tarrow->teamId]) {
        size_t dot = id.find('.');
        if (dot == id.npos || id.substr(0, dot) != tarrow->playerId) continue;
        auto bought = GameWorld->upgrades.find(id);
        if (auto scene = bought ? (*bought)->sceneOf(SUIT) : nullptr) tarrow->addAddition(makeScene(*scene));
    }
}
