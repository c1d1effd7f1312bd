/*
 * Checks the grid that holds a mine in layers for biome, hardness and resource. `drawn` turns rows
 * of text into such a grid, so the expected cells can be read off the picture. The cases cover the
 * order of cells, what is derived from the layers, stacking, and the way to packets and back,
 * where faulty data must be refused whole.
 */
#include "game/mine/MapData.h"
#include <doctest/doctest.h>

using Cells = MapData::Cells;

namespace {
// Draws a mine, a row of cells for each text: '#' border, 'i' iron, '.' dirt, ' ' open, '-' outside.
MapData drawn(std::initializer_list<std::string_view> rows, Vec2i topLeft) {
    MapData map;
    Vec2i cell = topLeft;
    for (auto row : rows) {
        for (char c : row) {
            if (c != '-') {
                // Two rows share a biome, and rows above 0 belong to the first: y = -2 to 1 give
                // 0, y = 2 and 3 give 1. Open cells get a biome and a hardness too; only their
                // resource marks them as open.
                map.setBiomev(cell, std::max(0, cell.y / 2));
                map.setHardnessv(cell, c == '#' ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                map.setResourcev(cell, c == '#'   ? TILE_BORDER
                                       : c == 'i' ? TILE_IRON
                                       : c == '.' ? TILE_DIRT_START
                                                  : TILE_EMPTY);
            }
            ++cell.x;
        }
        cell = {topLeft.x, cell.y + 1};
    }
    return map;
}
MapData smallMine() { return drawn({"-- --", "-# #-", "#.i.#", "#. .#", "#####"}, {-2, -2}); }
} // namespace

TEST_CASE("cells are listed in the order in which they were written, and erased ones move to the end") {
    MapData map;
    for (int x : {5, -300, 4}) map.setResourcev({x, 2}, TILE_IRON);
    // Writing to a cell that is already there changes its value but keeps its place in the order.
    map.setResourcev({5, 2}, TILE_SAND);
    CHECK(map.getUsedResourceCells() == Cells{{5, 2}, {-300, 2}, {4, 2}});
    map.clearResource({5, 2});
    CHECK(map.getResource(5, 2) == TILE_EMPTY);
    map.setResourcev({5, 2}, TILE_IRON);
    CHECK(map.getResourceCellsById(TILE_IRON) == Cells{{-300, 2}, {4, 2}, {5, 2}});

    // The order also holds after thousands of cells were added and removed.
    for (int i = 0; i < 3000; ++i) map.setResourcev({i % 50, i / 50}, i % 7);
    for (int i = 0; i < 2900; ++i) map.clearResource({i % 50, i / 50});
    CHECK(map.getUsedResourceCells().size() == 101);
    CHECK(map.getUsedResourceCells()[0] == Vec2i(-300, 2));
    CHECK(map.getResource(2999 % 50, 2999 / 50) == 2999 % 7);
}

TEST_CASE("a mine tells its entrances, sizes and what is left to dig") {
    MapData map = smallMine();
    CHECK(map.getEntryCoords() == Cells{{0, -2}});
    CHECK(map.getRevealedCells() == Cells{{0, -2}, {0, -1}, {0, 1}});
    CHECK(map.getMineableTileCoords() == Cells{{0, 0}, {-1, 0}, {1, 0}, {-1, 1}, {1, 1}});
    // The first count includes the 3 open cells, the second only the 5 that are still to be dug.
    CHECK(map.getMineableTileCount() == 8);
    CHECK(map.getRemainingMineableTileCount() == 5);
    CHECK(map.getUsedRect() == Recti(-2, -2, 5, 5));
    CHECK(map.getMapSizePx() == Vec2i(120, 120));
    // A negative biome takes the cell out of the layer. Without an entrance at the top, (0, 0)
    // stands in for it, unless `true` is passed.
    map.setBiomev({0, -2}, -5);
    CHECK(map.getEntryCoords() == Cells{{0, 0}});
    CHECK(map.getEntryCoords(true).empty());

    MapData wide;
    wide.setBiomev({-30, 0}, 0);
    wide.setHardnessv({39, 4}, 0);
    CHECK(wide.getMaxSize() == Vec2i(82, 7));
    // Writing -1 erases the cell, so the used rectangle shrinks back to the one that is left.
    wide.setHardnessv({39, 4}, -1);
    CHECK(wide.getUsedRect() == Recti(-30, 0, 1, 1));
}

TEST_CASE("a grid laid over another punches holes where it is open and leaves the rest") {
    MapData below = drawn({"iii", "iii", "iii"}, {4, 2}), above = drawn({"-. ", "-i."}, {0, 0});
    below.stack(above, {4, 2});
    CHECK(below.getResource(4, 2) == TILE_IRON);
    CHECK(below.getResource(5, 2) == TILE_DIRT_START);
    CHECK(below.getResource(6, 2) == TILE_EMPTY);
    CHECK(below.getHardness(6, 2) == HARDNESS_SOFT);
}

TEST_CASE("a grid reads back equal from packets and files") {
    MapData map = smallMine(), copy;
    map.teamId = copy.teamId = "team2";
    // A far cell and a large number make sure that neither is cut short on the way.
    map.setBiomev({-700, 900}, 1234);
    for (int layer = 0; layer < MapData::LAYERS; ++layer)
        CHECK(copy.setLayerData(layer, map.getLayerData(layer)));
    CHECK(copy == map);

    Bytes packed = map.pack();
    CHECK(MapData::unpack(packed) == map);
    // Each byte is changed in turn, and each shorter beginning is tried, down to the empty one at
    // i = 0. The packed form must therefore notice a change anywhere in it.
    for (size_t i = 0; i < packed.size(); ++i) {
        Bytes damaged = packed;
        damaged[i] ^= 0x11;
        CHECK(MapData::unpack(damaged) == std::nullopt);
        CHECK(MapData::unpack(std::span(packed).first(i)) == std::nullopt);
    }
}

TEST_CASE("layer data with a fault changes nothing") {
    MapData map = smallMine(), before = map;
    auto good = map.getLayerData(MapData::LAYER_BIOME);
    auto with = [&](size_t i, int32_t number) {
        auto data = good;
        data[i] = number;
        return data;
    };
    // The numbers come in pairs, a cell at even indexes and its picture at odd ones, so 3 numbers
    // end in the middle of a pair.
    CHECK_FALSE(map.setLayerData(0, std::span(good).first(3)));
    CHECK_FALSE(map.setLayerData(0, with(0, good[2])));      // the same cell twice
    CHECK_FALSE(map.setLayerData(0, with(0, 30000)));        // a cell far outside
    CHECK_FALSE(map.setLayerData(0, with(1, 12 | 3 << 16))); // a picture outside the tile sheet
    CHECK_FALSE(map.setLayerData(0, with(1, 0))); // a picture from another layer's rows of the sheet
    CHECK_FALSE(map.setLayerData(3, good));
    // Data must be checked in full before the first cell is written, or a refused call could leave
    // a half-changed layer.
    CHECK(map == before);
}
