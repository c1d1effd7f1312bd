#include "game/GameWorld.h"
#include "systems/data/Data.h"

REGISTER(GameWorldService, c) {}

bool GameWorldService::canAfford(const std::vector<std::pair<std::string, int>>& costs,
                                 std::string_view teamId) const {
    return std::ranges::all_of(
        costs, [&](auto& cost) { return Data->getInventory(cost.first, teamId) >= cost.second; });
}
void GameWorldService::setShowMouse(bool) {}
