// The grid of a mine: for each cell its depth layer (biome), its hardness and its content (resource). It is
// plain data: a thread generates it, the map changes it as players dig, and saves and packets contain it.
// Coordinates are cells, and y grows downward. The mine begins at row 0; its entrances are in row -2.
// A solid cell has all three numbers, and an open cell has no resource. A cell without hardness lies outside
// the mine.
#pragma once
#include "engine/core/Value.h"
#include "game/mine/CellLayer.h"
#include "game/mine/TileCodes.h"
#include <array>
#include <optional>
#include <span>
#include <string>

class MapData {
public:
    static constexpr int LAYER_BIOME = 0, LAYER_HARDNESS = 1, LAYER_RESOURCES = 2, LAYERS = 3;
    static constexpr int DEFAULT_LAYER = 0;
    static constexpr const char* FILE_ENDING = ".mine";
    using Cells = std::vector<Vec2i>;

    std::string teamId; // in a mine with two Kolvs: the team of this half

    // ---- cells: -1 means empty; set -1 to erase ----
    int getBiome(int x, int y) const { return layers[LAYER_BIOME].get({x, y}); }
    int getBiomev(Vec2i coord) const { return layers[LAYER_BIOME].get(coord); }
    void setBiomev(Vec2i coord, int value) { layers[LAYER_BIOME].set(coord, value); }
    int getHardness(int x, int y) const { return layers[LAYER_HARDNESS].get({x, y}); }
    int getHardnessv(Vec2i coord) const { return layers[LAYER_HARDNESS].get(coord); }
    void setHardnessv(Vec2i coord, int value) { layers[LAYER_HARDNESS].set(coord, value); }
    int getResource(int x, int y) const { return layers[LAYER_RESOURCES].get({x, y}); }
    int getResourcev(Vec2i coord) const { return layers[LAYER_RESOURCES].get(coord); }
    void setResourcev(Vec2i coord, int value) { layers[LAYER_RESOURCES].set(coord, value); }
    void clearResource(Vec2i coord) { setResourcev(coord, TILE_EMPTY); }
    void clear();

    bool isAreaFree(Vec2i start, std::span<const Vec2i> offsets) const; // true if all cells are plain dirt

    // ---- lists of cells, in the order in which they were first set ----
    Cells getUsedBiomeCells() const { return layers[LAYER_BIOME].cells(); }
    Cells getUsedHardnessCells() const { return layers[LAYER_HARDNESS].cells(); }
    Cells getUsedResourceCells() const { return layers[LAYER_RESOURCES].cells(); }
    Cells getBiomeCellsByIndex(int index) const { return layers[LAYER_BIOME].cellsWith(index); }
    Cells getHardnessCellsByGrade(int grade) const { return layers[LAYER_HARDNESS].cellsWith(grade); }
    Cells getResourceCellsById(int id) const { return layers[LAYER_RESOURCES].cellsWith(id); }
    Cells getRevealedCells() const; // open cells
    Cells getMineableTileCoords() const;
    // Open cells at the mine's entrances. If there are none: (0, 0), or an empty list if `allowEmpty`.
    Cells getEntryCoords(bool allowEmpty = false) const;

    // ---- sizes ----
    int getMineableTileCount() const;          // including cells that were dug out
    int getRemainingMineableTileCount() const; // cells not dug out yet
    Recti getUsedRect() const;
    Vec2i getSize() const { return getUsedRect().size; }
    Vec2i getMaxSize() const; // size with a margin of one cell, and symmetrical to column 0
    Vec2i getMapSizePx() const { return getSize() * TILE_SIZE; }

    // Copies another grid over this one. Open cells of the other make holes; cells that it lacks stay as they
    // are.
    void stack(const MapData& other, Vec2i coordinateOffset = {});

    // ---- packets: two numbers for each cell. Damaged data changes nothing and gives false ----
    std::vector<int32_t> getLayerData(int layer) const;
    bool setLayerData(int layer, std::span<const int32_t> data);

    // ---- the whole mine; `unpack` gives none if any byte is damaged ----
    Dict layersByNumber() const; // for packets
    Bytes pack() const;
    static std::optional<MapData> unpack(std::span<const uint8_t> packed);

    bool operator==(const MapData&) const = default;

private:
    std::array<CellLayer, LAYERS> layers;
};
