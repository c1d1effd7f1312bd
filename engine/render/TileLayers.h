// A grid of cells in layers, each cell a tile of some set. Plain data: workers fill it, files and packets
// carry it, a TilePicture shows it.
//   layers.set(0, {3, -2}, {5});               // source 5, its first tile
//   for (Vec2i cell : layers.cells(0)) ...     // in the order in which they were written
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
        int source = -1; // below 0: there is none
        Vec2i atlas;     // which tile of the source's picture
        bool operator==(const Tile&) const = default;
    };

    // Layers come into being as they are written to; without a source the cell is erased.
    void set(int layer, Vec2i cell, Tile tile);
    void erase(int layer, Vec2i cell);
    void clear() { *this = TileLayers(); }
    void clear(int layer);

    Tile at(int layer, Vec2i cell) const;
    bool has(int layer, Vec2i cell) const { return at(layer, cell).source >= 0; }
    int layerCount() const { return int(layers.size()); }
    size_t count(int layer) const;
    // In the order of their first writing; one that was erased and written again comes last.
    std::vector<Vec2i> cells(int layer) const;
    std::vector<Vec2i> cells(int layer, Tile tile) const; // those with this tile
    Recti usedRect() const;                               // around the cells of all layers

    // Squares of so many cells a side are drawn together. Equal squares have equal prints, so whoever keeps
    // something made from one sees whether it still holds.
    static constexpr int SIDE = 16;
    std::vector<Vec2i> squares(int layer) const;
    uint64_t print(int layer, Vec2i square) const;

private:
    struct Entry {
        Vec2i cell;
        Tile tile; // none: it was erased
    };
    struct Square {
        std::array<uint32_t, SIDE * SIDE> places{}; // of the entries, from 1; 0: no cell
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
    std::map<int, int> columns, rows; // how many cells each holds: the outermost bound the used rectangle
};
