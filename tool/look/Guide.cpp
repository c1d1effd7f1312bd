/*
 * Finds a hidden landmark in the mine, or adds a cave if there is none, and opens a small room
 * beside it for a Tarrow. It works on the map of the current level, so a level must be running.
 */
#include "tool/look/Guide.h"
#include "content/caves/Cave.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tiles.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"

namespace {
constexpr int LEAST_CELLS_FROM_SHAFT = 4;

// The first cave or chamber of the kind `what` that isn't revealed yet.
Landmark* hidden(const std::string& what) {
    // A cave is found by its full scene path, a chamber by the last part of its path.
    std::string scene = Cave::sceneOf(what);
    for (auto& node : Level->map->tilesNode->children())
        if (auto landmark = as<Landmark>(node.get()); landmark && !landmark->isRevealed())
            if (landmark->scenePath() == scene || landmark->scenePath().ends_with("/" + what))
                return landmark;
    return nullptr;
}

// Adds a cave to the mine, if possible in a layer that suits it.
Landmark* lay(const std::string& cave) {
    Map* map = Level->map;
    // The layers are counted up to the first one without cells.
    int layers = 0;
    while (!map->getTileData().getBiomeCellsByIndex(layers).empty()) ++layers;
    // The first round takes only layers that suit the cave, the second takes any. Both go from the
    // last layer to the first: with three layers 2, 1, 0.
    for (bool anywhere : {false, true})
        for (int layer = layers; --layer >= 0;) {
            auto fresh = makeScene<Cave>(Cave::sceneOf(cave));
            if (!fresh) return nullptr;
            if (!anywhere && !fresh->fits(layer, layers, map->biomes[size_t(layer)])) continue;
            map->addCave(Program::current->random, fresh, layer, LEAST_CELLS_FROM_SHAFT);
            // A cave that found no place isn't in the tree, so the next layer is tried.
            if (!fresh->isInTree()) continue;
            std::vector<Vec2i> cells;
            // `tileCoords` are relative to the cave's own cell.
            for (Vec2i cell : fresh->tileCoords) cells.push_back(fresh->coord + cell);
            map->freeTiles(cells);
            return fresh;
        }
    return nullptr;
}
} // namespace

void leadTo(const std::string& what, Tarrow& tarrow) {
    Map* map = Level->map;
    Landmark* goal = hidden(what);
    if (!goal) goal = lay(what);
    if (!goal) return Program::current->log.error("nowhere in this mine: " + what);
    Vec2i low = goal->coord, high = low;
    for (Vec2i cell : goal->tileCoords) high = high.max(goal->coord + cell);
    // The room is two cells wide, so the outer one decides whether the left side can be dug. For a
    // cave over columns 10 to 12 the room takes columns 8 and 9, or else 13 and 14.
    bool hasLeft = map->getTileData().getHardnessv({low.x - 2, high.y}) < HARDNESS_INDESTRUCTIBLE;
    int side = hasLeft ? low.x - 1 : high.x + 1, away = hasLeft ? -1 : 1;
    std::vector<Vec2i> room;
    // The outer column comes first, so `room.front()` is its upper cell, where the Tarrow is put.
    for (int x : {side + away, side})
        for (int y : {high.y - 1, high.y}) room.emplace_back(x, y);
    for (Vec2i cell : room) map->networkRevealTile(cell), map->freeTiles({cell});
    tarrow.teleport(map->getTilePos(room.front()));
}

void dropBeside(const std::string& type, Tarrow& tarrow) {
    Level->drops->networkSpawn(
        {.type = type, .position = tarrow.globalPosition() + Vec2(0, -8), .team = tarrow.teamId});
}
