// What a level is built from. The loadout stage fills in the loadout, GameWorld's `prepareLevelStart` the
// archetype, the landing the mine.
#pragma once
#include "game/loadout/Loadout.h"
#include "game/mine/MapArchetype.h"
#include "game/mine/MapData.h"
#include "game/mine/Placements.h"

struct LevelStartData {
    std::shared_ptr<Loadout> loadout;
    std::optional<MapArchetype> mapArchetype;
    std::string tileDataPresetId; // a fixed mine instead of a generated one

    std::shared_ptr<MapData> tileData;
    std::vector<std::string> biomes; // by depth
    Placements chamberPlacements, cavePlacements;
    bool savegame = false; // it goes on with a run: a saved one, or one that others play already
};
