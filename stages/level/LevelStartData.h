// What a level is built from. The loadout stage fills in the loadout, GameWorld's `prepareLevelStart` the
// archetype, the landing the mine.
#pragma once
#include "content/map/MapData.h"
#include "content/map/generation/MapArchetype.h"
#include "stages/loadout/data/Loadout.h"

// What lies where: the upper left cells, by what it is ("3" for a gadget chamber, "seed" for that cave).
using Placements = std::map<std::string, std::vector<Vec2i>, std::less<>>;

struct LevelStartData {
    std::shared_ptr<Loadout> loadout;
    std::optional<MapArchetype> mapArchetype;
    std::string tileDataPresetId; // a fixed mine instead of a generated one

    std::shared_ptr<MapData> tileData;
    std::vector<std::string> biomes; // by depth
    Placements chamberPlacements, cavePlacements;
    bool savegame = false; // it goes on with a run: a saved one, or one that others play already
};
