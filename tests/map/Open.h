// Opens cells of the mine as if somebody had dug there.
//   openCells({-2, 0}, {5, 6}, [&] { night.steps(2); });
#pragma once
#include "content/map/Map.h"
#include "game/Level.h"

// Each pass opens the cells that are visible, and `wait` runs until their neighbours are revealed.
inline void openCells(Vec2i corner, Vec2i size, const std::function<void()>& wait) {
    std::vector<Vec2i> cells;
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) cells.push_back(corner + Vec2i(x, y));
    for (int pass = 0; pass < size.x + size.y; ++pass) wait(), Level->map->freeTiles(cells);
    wait();
}
