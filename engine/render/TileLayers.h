// A grid of cells in several layers; each cell contains a tile or nothing. It is plain data: threads may fill
// it, and files and packets contain it. TilePicture draws it.
//   layers.set(0, {3, -2}, {5});               // source 5, its first tile
//   for (Vec2i cell : layers.cells(0)) ...     // in the order in which they were first set
#pragma once
#include "engine/math/Hash.h"
#include "engine/math/Rect.h"
#include <array>
#include <map>
#include <unordered_map>
#include <vector>

class TileLayers {
public:
    struct Tile {
        int source = -1; // number of its sheet in the TileSet; below 0: no tile
        Vec2i atlas;     // column and row in its sheet
        bool operator==(const Tile&) const = default;
    };

    // Puts a tile into a cell, and adds missing layers. A tile with a source below 0 erases the cell.
    void set(int layer, Vec2i cell, Tile tile);
    void erase(int layer, Vec2i cell);
    void clear() { *this = TileLayers(); }
    void clear(int layer);

    Tile at(int layer, Vec2i cell) const;
    bool has(int layer, Vec2i cell) const { return at(layer, cell).source >= 0; }
    int layerCount() const { return int(layers.size()); }
    size_t count(int layer) const;
    // The cells of a layer, in the order in which they were first set. A cell that was erased and set again
    // comes last.
    std::vector<Vec2i> cells(int layer) const;
    std::vector<Vec2i> cells(int layer, Tile tile) const; // only cells with this tile
    Recti usedRect() const; // the smallest rectangle around all cells of all layers

    // Squares of 16 x 16 cells are drawn as one. `print` is a hash of a square's content: if it has changed,
    // what was made from the square is out of date.
    static constexpr int SQUARE_SIDE = 16;
    std::vector<Vec2i> squares(int layer) const;
    uint64_t print(int layer, Vec2i square) const;

private:
    struct Entry {
        Vec2i cell;
        Tile tile; // source below 0: the cell was erased
    };
    struct Square {
        // For each cell the index of its entry + 1; 0: no tile.
        std::array<uint32_t, SQUARE_SIDE * SQUARE_SIDE> places{};
        uint64_t print = 0;
    };
    struct Layer {
        std::vector<Entry> entries;
        std::unordered_map<Vec2i, Square> squares;
        size_t erased = 0;
    };
    static Vec2i squareOf(Vec2i cell);
    static size_t placeIn(Vec2i cell);
    const Layer* find(int layer) const;
    void tally(Vec2i cell, int change);
    void sweep(Layer& layer);

    std::vector<Layer> layers;
    std::map<int, int> columns, rows; // number of cells in each column and row, to find usedRect quickly
};
