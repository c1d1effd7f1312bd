/*
 * Keeps the cells of a grid in a list ordered by first setting, with a second table that finds a
 * cell's entry by its position. Erasing only marks an entry, so the indices of the others stay
 * valid; arrange() later drops the marked ones and rebuilds the table. set() keeps list, table,
 * count of erased entries and bounds in step, and the queries rely on that.
 */
#include "game/mine/CellLayer.h"
#include <algorithm>

void CellLayer::set(Vec2i cell, int value) {
    constexpr Recti everything(-REACH, -REACH, 2 * REACH + 1, 2 * REACH + 1);
    // Erasing outside the area has nothing to do, so it must not enlarge the table.
    if (!everything.contains(cell) || (value < 0 && !area.contains(cell))) return;
    if (!area.contains(cell)) // the grid grows by more than needed, as mines are filled cell by cell
        arrange(area.merged({cell, Vec2i::ONE}).grown(16 + area.size.x / 4).intersection(everything));

    // Taken only after arrange(), which refills `places` and would leave an earlier reference
    // dangling. A cell that already has an entry keeps its rank when its value changes.
    int& place = placeOf(cell);
    if (value >= 0 && place >= 0) {
        entries[size_t(place)].value = value;
    } else if (value >= 0) {
        place = int(entries.size());
        entries.push_back({cell, value});
        // The first cell starts new bounds, so that it isn't merged with an empty rectangle.
        bounds = size() == 1 ? Recti(cell, Vec2i::ONE) : bounds.merged({cell, Vec2i::ONE});
    } else if (place >= 0) {
        entries[size_t(place)].value = -1;
        place = -1;
        ++erased;
        if (!bounds.grown(-1).contains(cell)) bounds = measured(); // the cell was at the edge
        // Tidies up only when many entries are dead: with 200 entries the limit is 64 + 100, so
        // the 165th erased one triggers it and 35 remain.
        if (erased > 64 + entries.size() / 2) arrange(area);
    }
}

int& CellLayer::placeOf(Vec2i cell) {
    Vec2i at = cell - area.position;
    return places[size_t(at.y) * size_t(area.size.x) + size_t(at.x)];
}

// Drops erased entries and rebuilds the index of cells.
void CellLayer::arrange(const Recti& newArea) {
    std::erase_if(entries, [](const Entry& entry) { return entry.value < 0; });
    erased = 0;
    area = newArea;
    places.assign(size_t(area.size.x) * size_t(area.size.y), -1);
    for (size_t i = 0; i < entries.size(); ++i) placeOf(entries[i].cell) = int(i);
}

std::vector<Vec2i> CellLayer::cells() const {
    std::vector<Vec2i> found;
    found.reserve(size());
    each([&](Vec2i cell, int) { found.push_back(cell); });
    return found;
}

std::vector<Vec2i> CellLayer::cellsWith(int wanted) const {
    std::vector<Vec2i> found;
    each([&](Vec2i cell, int value) {
        if (value == wanted) found.push_back(cell);
    });
    return found;
}

std::vector<Vec2i> CellLayer::cellsInRow(int y) const {
    std::vector<int> found;
    if (area.contains({area.position.x, y})) {
        auto row = places.begin() + (y - area.position.y) * area.size.x;
        std::copy_if(row, row + area.size.x, std::back_inserter(found), [](int place) { return place >= 0; });
    }
    // The row was scanned from left to right. Places are indices into `entries`, so sorting them
    // restores the order in which the cells were set.
    std::sort(found.begin(), found.end());
    std::vector<Vec2i> cells;
    for (int place : found) cells.push_back(entries[size_t(place)].cell);
    return cells;
}

size_t CellLayer::count(int wanted) const {
    size_t count = 0;
    each([&](Vec2i, int value) { count += value == wanted; });
    return count;
}

Recti CellLayer::measured() const {
    // Starts with the extremes swapped, so the first cell visited replaces both.
    Vec2i least(REACH, REACH), most(-REACH, -REACH);
    each([&](Vec2i cell, int) { least = least.min(cell), most = most.max(cell); });
    return size() == 0 ? Recti() : Recti(least, most - least + Vec2i::ONE);
}

bool CellLayer::operator==(const CellLayer& other) const {
    // Equal sizes guarantee that `next` finds a live entry for each one here and can't run past
    // the end. Erased entries are skipped on both sides, so past erasures don't make two grids
    // differ.
    if (size() != other.size()) return false;
    auto next = other.entries.begin();
    return std::all_of(entries.begin(), entries.end(), [&](const Entry& entry) {
        if (entry.value < 0) return true;
        while (next->value < 0) ++next;
        return entry == *next++;
    });
}
