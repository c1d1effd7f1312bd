/*
 * Keeps each layer's tiles in two forms: a list of entries in the order of setting, and squares
 * whose places lead to those entries. `set` and `erase` change both together, along with the
 * square's hash and the counts for each column and row. Erased entries stay in the list as gaps
 * until `sweep` closes them. `at` looks through the squares, `cells` through the list and
 * `usedRect` through the counts.
 */
#include "engine/render/TileLayers.h"
#include <algorithm>
#include <utility>

// The square of 16 x 16 cells that contains a cell. Rounds down, also for negative cells.
Vec2i TileLayers::squareOf(Vec2i cell) {
    static_assert(SQUARE_SIDE == 16);
    return {cell.x >> 4, cell.y >> 4};
}
// The mask also works for negative cells: {3, -2} lies in square {0, -1} at column 3, row 14, so
// its place is 14 * 16 + 3 = 227.
size_t TileLayers::placeIn(Vec2i cell) {
    return size_t((cell.y & (SQUARE_SIDE - 1)) * SQUARE_SIDE + (cell.x & (SQUARE_SIDE - 1)));
}

// The cell is part of the hash, so that equal tiles in two cells don't cancel out under XOR.
static uint64_t printOf(Vec2i cell, TileLayers::Tile tile) {
    return scrambled(hashOf(cell) + hashOf(tile.atlas) * 3 + uint64_t(tile.source));
}

const TileLayers::Layer* TileLayers::find(int layer) const {
    return layer >= 0 && size_t(layer) < layers.size() ? &layers[size_t(layer)] : nullptr;
}

void TileLayers::set(int number, Vec2i cell, Tile tile) {
    if (tile.source < 0) return erase(number, cell);
    if (number < 0) return;
    if (size_t(number) >= layers.size()) layers.resize(size_t(number) + 1);
    Layer& layer = layers[size_t(number)];
    Square& square = layer.squares[squareOf(cell)];
    uint32_t& place = square.places[placeIn(cell)];
    if (place) {
        Tile& old = layer.entries[place - 1].tile;
        // A second XOR takes the old tile out of the hash, so this must happen before `old` is
        // overwritten. The entry keeps its index, and so the cell keeps its rank in `cells`.
        square.print ^= printOf(cell, old);
        old = tile;
    } else {
        layer.entries.push_back({cell, tile});
        place = uint32_t(layer.entries.size());
        tally(cell, 1);
    }
    square.print ^= printOf(cell, tile);
}

void TileLayers::erase(int number, Vec2i cell) {
    // Ensures that the square and the entry exist; with place 0, `place - 1` below would wrap
    // around.
    if (!has(number, cell)) return;
    Layer& layer = layers[size_t(number)];
    Square& square = layer.squares[squareOf(cell)];
    uint32_t place = std::exchange(square.places[placeIn(cell)], 0);
    Tile old = std::exchange(layer.entries[place - 1].tile, Tile());
    square.print ^= printOf(cell, old);
    tally(cell, -1);
    // Waiting until more than half are gaps keeps the average cost of erasing low. With 3 entries,
    // the second erasure sweeps, as 2 > 1.
    if (++layer.erased > layer.entries.size() / 2) sweep(layer);
}

void TileLayers::sweep(Layer& layer) {
    std::erase_if(layer.entries, [](const Entry& entry) { return entry.tile.source < 0; });
    layer.erased = 0;
    // Erased cells already have place 0, so only the remaining ones need their new index.
    for (uint32_t i = 0; i < layer.entries.size(); ++i) {
        Vec2i cell = layer.entries[i].cell;
        layer.squares[squareOf(cell)].places[placeIn(cell)] = i + 1;
    }
}

void TileLayers::clear(int number) {
    // The counts span all layers, so these cells must leave them before the layer is emptied.
    for (Vec2i cell : cells(number)) tally(cell, -1);
    if (find(number)) layers[size_t(number)] = Layer();
}

// Counts that reach 0 are removed, as `usedRect` takes the first and last keys as edges.
void TileLayers::tally(Vec2i cell, int change) {
    auto add = [change](std::map<int, int>& line, int at) {
        if ((line[at] += change) == 0) line.erase(at);
    };
    add(columns, cell.x);
    add(rows, cell.y);
}

TileLayers::Tile TileLayers::at(int number, Vec2i cell) const {
    auto layer = find(number);
    if (!layer) return {};
    auto square = layer->squares.find(squareOf(cell));
    if (square == layer->squares.end()) return {};
    uint32_t place = square->second.places[placeIn(cell)];
    return place ? layer->entries[place - 1].tile : Tile();
}

size_t TileLayers::count(int number) const {
    auto layer = find(number);
    return layer ? layer->entries.size() - layer->erased : 0;
}

std::vector<Vec2i> TileLayers::cells(int number) const {
    std::vector<Vec2i> found;
    if (auto layer = find(number)) {
        found.reserve(layer->entries.size() - layer->erased);
        for (auto& entry : layer->entries)
            if (entry.tile.source >= 0) found.push_back(entry.cell);
    }
    return found;
}

std::vector<Vec2i> TileLayers::cells(int number, Tile tile) const {
    std::vector<Vec2i> found;
    if (auto layer = find(number))
        for (auto& entry : layer->entries)
            if (entry.tile == tile && tile.source >= 0) found.push_back(entry.cell);
    return found;
}

Recti TileLayers::usedRect() const {
    if (columns.empty()) return {};
    Vec2i first(columns.begin()->first, rows.begin()->first);
    Vec2i last(columns.rbegin()->first, rows.rbegin()->first);
    return {first, last - first + Vec2i::ONE};
}

std::vector<Vec2i> TileLayers::squares(int number) const {
    std::vector<Vec2i> found;
    // An emptied square stays in the map with print 0.
    if (auto layer = find(number))
        for (auto& [at, square] : layer->squares)
            if (square.print) found.push_back(at);
    return found;
}

uint64_t TileLayers::print(int number, Vec2i at) const {
    auto layer = find(number);
    auto square = layer ? layer->squares.find(at) : decltype(layer->squares.find(at))();
    return layer && square != layer->squares.end() ? square->second.print : 0;
}
