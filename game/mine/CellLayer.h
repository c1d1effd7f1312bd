// A grid of whole numbers. It remembers the order in which cells were first set. This order matters: it is
// part of saves and packets, and decides which Kolv gets which entrance.
#pragma once
#include "engine/math/Rect.h"
#include <cstdint>
#include <vector>

class CellLayer {
public:
    // Cells whose row or column is farther than this from 0 are ignored.
    static constexpr int REACH = 1023;

    int get(Vec2i cell) const {                                    // -1 for unused cells
        uint32_t x = uint32_t(cell.x) - uint32_t(area.position.x), // a huge number left of the area
            y = uint32_t(cell.y) - uint32_t(area.position.y);
        if (x >= uint32_t(area.size.x) || y >= uint32_t(area.size.y)) return -1;
        int place = places[size_t(y) * size_t(area.size.x) + x];
        return place < 0 ? -1 : entries[size_t(place)].value;
    }
    void set(Vec2i cell, int value); // below 0 erases the cell; if set again, it comes last
    void clear() { *this = CellLayer(); }

    size_t size() const { return entries.size() - erased; }
    std::vector<Vec2i> cells() const;
    std::vector<Vec2i> cellsWith(int value) const;
    std::vector<Vec2i> cellsInRow(int y) const; // quick, however large the grid
    size_t count(int value) const;
    const Recti& used() const { return bounds; } // the smallest rectangle around all cells

    template <class Do> void each(Do visit) const { // visit(cell, value)
        for (const Entry& entry : entries)
            if (entry.value >= 0) visit(entry.cell, entry.value);
    }
    bool operator==(const CellLayer& other) const; // also compares the order

private:
    struct Entry {
        Vec2i cell;
        int value; // -1: the cell was erased
        bool operator==(const Entry&) const = default;
    };
    int& placeOf(Vec2i cell);
    void arrange(const Recti& newArea);
    Recti measured() const;

    std::vector<Entry> entries;
    size_t erased = 0;
    Recti bounds;
    Recti area;              // the cells that `places` covers, row by row
    std::vector<int> places; // index in `entries` for each cell; -1: unused
};
