// All data from which a level is built. The hall sets the loadout, `GameWorld->prepareLevelStart` the map
// archetype, which describes the mine, and the landing generates the mine.
#pragma once
#include "game/loadout/Loadout.h"
#include "game/mine/MapArchetype.h"
#include "game/mine/MapData.h"
#include "game/mine/Placements.h"

struct LevelStartData {
    std::shared_ptr<Loadout> loadout;
    std::optional<MapArchetype> mapArchetype;
    std::string tileDataPresetId; // file of a prepared mine; "": the mine is generated

    std::shared_ptr<MapData> tileData;
    std::vector<std::string> biomes; // one for each depth layer
    Placements chamberPlacements, cavePlacements;
    bool savegame = false; // true: the run began earlier, and was saved or is joined now
};
