/*
 * Draws letters as map cells: `drawn` looks each one up in LETTERS, and `stack` loads a piece from
 * its scene, lays its cells over a grid and frees it.
 */
#include "stages/loadout/MapPiece.h"
#include "engine/scene/Scene.h"

REGISTER(MapPiece, c) { c.field("corner", &MapPiece::corner).field("rows", &MapPiece::rows); }

namespace {
struct Letter {
    char letter;
    int hardness, resource;
};
constexpr Letter LETTERS[] = {
    {'#', HARDNESS_INDESTRUCTIBLE, TILE_BORDER}, {'.', HARDNESS_VERY_SOFT, TILE_EMPTY},
    {':', HARDNESS_VERY_SOFT, TILE_DIRT_START},  {'i', HARDNESS_VERY_SOFT, TILE_IRON},
    {'w', HARDNESS_VERY_SOFT, TILE_WATER},       {'s', HARDNESS_VERY_SOFT, TILE_SAND}};
} // namespace

MapData MapPiece::drawn() const {
    MapData grid;
    for (size_t y = 0; y < rows.size(); ++y)
        for (size_t x = 0; x < rows[y].size(); ++x) {
            auto known = std::ranges::find(LETTERS, rows[y][x], &Letter::letter);
            // A letter that is not in the table, such as a blank, sets nothing in its cell.
            if (known == std::end(LETTERS)) continue;
            // With `corner` at (-2, 0), the fourth letter of the second row is cell (1, 1).
            Vec2i cell = corner + Vec2i(int(x), int(y));
            grid.setBiomev(cell, 0);
            grid.setHardnessv(cell, known->hardness);
            grid.setResourcev(cell, known->resource);
        }
    return grid;
}

void MapPiece::stack(MapData& grid, std::string_view scene, Vec2i offset) {
    auto piece = makeScene<MapPiece>(scene);
    if (!piece) return;
    grid.stack(piece->drawn(), offset);
    piece->free();
}
