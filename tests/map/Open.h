// Opens cells of the mine as if somebody had dug there.
//   openCells({-2, 0}, {5, 6}, [&] { night.steps(2); });
#pragma once
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "game/Level.h"
#include "game/mine/TileCodes.h"
#include "systems/data/Data.h"

// Turns a cell into plain rock, whatever it was: ore, the mine's border or a hole.
inline void makeRock(Vec2i cell) {
    Level->map->getTileData().setResourcev(cell, TILE_DIRT_START);
    Level->map->revealTile(Vec2(cell));
    Level->map->tilesNode->networkChangeTileType(cell, TILE_DIRT_START);
}

// Each pass opens the cells that are visible, and `wait` runs until their neighbours are revealed.
inline void openCells(Vec2i corner, Vec2i size, const std::function<void()>& wait) {
    std::vector<Vec2i> cells;
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) cells.push_back(corner + Vec2i(x, y));
    for (int pass = 0; pass < size.x + size.y; ++pass) {
        wait();
        for (Vec2i cell : cells)
            if (Tile* tile = Level->map->getTile(cell); tile && !Data->isDestructable(tile)) makeRock(cell);
        Level->map->freeTiles(cells);
    }
    wait();
}
