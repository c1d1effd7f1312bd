// A grid of small numbers, in which the outline and the layers are worked out before they are written into
// the map. Its outermost cells always stay NONE, so that code can look beyond the edge without a check.
#pragma once
#include "game/mine/MapArchetype.h"
#include <vector>

class WorkingGrid {
public:
    // NONE: outside the mine. UNASSIGNED: in the mine, but without a layer. Numbers between them are layers.
    static constexpr int NONE = -1, UNASSIGNED = 99;

    explicit WorkingGrid(const MapArchetype& a)
        : width(a.width), row(2 * a.width + 2), entries(size_t(row) * size_t(2 * a.depth + 2), NONE) {}

    int size() const { return int(entries.size()); }
    int& operator[](int index) { return entries[size_t(index)]; }
    int operator[](int index) const { return entries[size_t(index)]; }
    int indexOf(Vec2i cell) const { return (cell.y + 1) * row + cell.x + width + 1; }
    Vec2i cellOf(int index) const { return {index % row - width - 1, index / row - 1}; }
    std::array<int, 4> around(int index) const { return {index + 1, index - 1, index + row, index - row}; }

    // Changes the number of all connected cells around `start` that have the number `from`. Returns how many
    // there were.
    int fill(int start, int from, int to) {
        std::vector<int> open{start};
        int count = 0;
        while (!open.empty()) {
            int index = open.back();
            open.pop_back();
            if ((*this)[index] != from) continue;
            (*this)[index] = to;
            ++count;
            for (int next : around(index)) open.push_back(next);
        }
        return count;
    }

private:
    int width, row;
    std::vector<int> entries;
};
