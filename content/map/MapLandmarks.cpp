// Chambers and caves take their places in the mine.
#include "content/caves/Cave.h"
#include "content/map/Map.h"
#include "content/map/tile/Tiles.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "systems/Const.h"
#include "systems/logger/Logger.h"

void Map::addCaves() {
    for (auto& [id, places] : cavePlacements) {
        std::string scene = Cave::sceneOf(id);
        if (scene.empty()) {
            Logger->warn("Could not find scene for caveId " + id);
            continue;
        }
        for (Vec2i place : places)
            if (auto cave = makeScene<Cave>(scene)) {
                cave->updateUsedTileCoords();
                addLandmark(place, cave);
            }
    }
}

void Map::addLandmark(Vec2i coord, Landmark* landmark) {
    landmark->place(coord);
    std::vector<Vec2i> cells;
    for (Vec2i offset : landmark->tileCoords) cells.push_back(coord + offset);

    // One layer for all of it. The corner of its area may lie outside the mine.
    int layer = tileData.get_biomev(coord);
    for (Vec2i cell : cells)
        if (layer < 0) layer = tileData.get_biomev(cell);
    layer = std::max(layer, 0);
    for (Vec2i cell : cells) {
        addTileRevealedListener(landmark, cell);
        tileData.set_biomev(cell, layer);
        tileData.set_hardnessv(cell, clamp(tileData.get_hardnessv(cell), int(HARDNESS_VERY_SOFT), int(HARDNESS_VERY_HARD)));
        landmark_coords.insert(cell);
    }
    for (Vec2i cell : cells)
        for (Vec2i offset : CONST.DIRECTIONS_AND_DIAGONALS) {
            Vec2i beside = cell + offset;
            if (tileData.get_biomev(beside) >= 0 || std::ranges::find(cells, beside) != cells.end()) continue;
            tileData.set_biomev(beside, layer);
            tileData.set_resourcev(beside, TILE_BORDER);
            tileData.set_hardnessv(beside, HARDNESS_INDESTRUCTIBLE);
        }

    // By its place, so that all peers call it alike.
    std::string place = std::to_string(coord.x) + "_" + std::to_string(coord.y);
    landmark->setName(std::string(landmark->classInfo().name) + "_" + place);
    if (GameWorld->devMode) Logger->info("placed " + landmark->name() + " at " + place);
    tiles_node->add(landmark);
}
