// The grid of one mine: which depth layer each cell belongs to, how hard its rock is and what it holds. Plain
// data: the generator fills it on a worker thread, the map changes it while it is dug, saves and packets
// carry it. Coordinates are cells, y grows downward; the mine begins at row 0, its entrances lie in row -2.
//   A solid cell has all three numbers, an open one no resource, a cell without hardness lies outside.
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
    static constexpr int DEFAULT_LAYER = 0; // of grids with a single one
    static constexpr const char* FILE_ENDING = ".mine";
    using Cells = std::vector<Vec2i>;

    std::string teamId; // whose half of a mine with two Kolvs it is

    // ---- cells: -1 for nothing, which is also how to erase ----
    int get_biome(int x, int y) const { return layers[LAYER_BIOME].get({x, y}); }
    int get_biomev(Vec2i coord) const { return layers[LAYER_BIOME].get(coord); }
    void set_biomev(Vec2i coord, int value) { layers[LAYER_BIOME].set(coord, value); }
    int get_hardness(int x, int y) const { return layers[LAYER_HARDNESS].get({x, y}); }
    int get_hardnessv(Vec2i coord) const { return layers[LAYER_HARDNESS].get(coord); }
    void set_hardnessv(Vec2i coord, int value) { layers[LAYER_HARDNESS].set(coord, value); }
    int get_resource(int x, int y) const { return layers[LAYER_RESOURCES].get({x, y}); }
    int get_resourcev(Vec2i coord) const { return layers[LAYER_RESOURCES].get(coord); }
    void set_resourcev(Vec2i coord, int value) { layers[LAYER_RESOURCES].set(coord, value); }
    void clear_resource(Vec2i coord) { set_resourcev(coord, TILE_EMPTY); }
    void clear();

    bool is_area_free(Vec2i start, std::span<const Vec2i> offsets) const; // plain dirt everywhere

    // ---- lists, in the order in which the cells were first written ----
    Cells get_used_biome_cells() const { return layers[LAYER_BIOME].cells(); }
    Cells get_used_hardness_cells() const { return layers[LAYER_HARDNESS].cells(); }
    Cells get_used_resource_cells() const { return layers[LAYER_RESOURCES].cells(); }
    Cells get_biome_cells_by_index(int index) const { return layers[LAYER_BIOME].cellsWith(index); }
    Cells get_hardness_cells_by_grade(int grade) const { return layers[LAYER_HARDNESS].cellsWith(grade); }
    Cells get_resource_cells_by_id(int id) const { return layers[LAYER_RESOURCES].cellsWith(id); }
    Cells getRevealedCells() const; // open cells
    Cells get_mineable_tile_coords() const;
    Cells get_entry_coords(bool allow_empty = false) const; // none gives (0, 0) unless it may be empty

    // ---- sizes ----
    int get_mineable_tile_count() const;           // also of what has been dug since
    int get_remaining_mineable_tile_count() const; // what still stands
    Recti get_used_rect() const;
    Vec2i getSize() const { return get_used_rect().size; }
    Vec2i getMaxSize() const; // with a rim of one cell, and as wide to the left of column 0 as to the right
    Vec2i getMapSizePx() const { return getSize() * TILE_SIZE; }

    // Lays another grid over this one. Its open cells punch holes, its missing cells leave what is there.
    void stack(const MapData& other, Vec2i coordinateOffset = {});

    // ---- packets: two numbers a cell. Data with a fault changes nothing and gives false ----
    std::vector<int32_t> get_layer_data(int layer) const;
    bool set_layer_data(int layer, std::span<const int32_t> data);

    // ---- files: none if a single byte is wrong ----
    Dict layersByNumber() const; // for a peer
    Bytes pack() const;
    static std::optional<MapData> unpack(std::span<const uint8_t> packed);

    bool operator==(const MapData&) const = default;

private:
    std::array<CellLayer, LAYERS> layers;
};
