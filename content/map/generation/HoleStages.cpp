/*
 * Opens random pockets in the rock, one layer after another. The number of holes follows the
 * layer's share of cells, and their size depends on the layer's index. A hole first only collects
 * its cells, then clears them in the map and moves their ore into dirt nearby.
 */
#include "content/map/generation/Draft.h"
#include "engine/math/Shuffle.h"
#include <algorithm>

namespace {

// A random factor from 1 - spread to 1 / (1 - spread), but at most 10.
double drawFactor(Random& rand, double spread) {
    // A spread of 0.2 gives 0.8 to 1.25. The floor of 0.1 keeps the division valid for a spread of
    // 1 or more.
    double least = std::max(0.1, 1 - spread);
    return rand.real(least, 1 / least);
}

class Hole {
public:
    Hole(Draft& draft, Vec2i start) : draft(draft), cells{start} {}

    // Digs cells beside `origin`, one by one. Now and then the newest cell becomes the origin.
    void grow(int size) {
        double restless = std::array{0.2, 0.5, 0.6, 0.7}[draft.rand.whole() % 4];
        Vec2i origin = cells.front();
        while (int(cells.size()) < size) {
            auto next = beside(origin, draft.directions);
            if (!next && isSurrounded(origin)) next = beside(origin, draft.diagonals);
            // The search does not stop at the first find: each cell's try shuffles the directions
            // again, and the last cell with a free neighbour wins.
            if (!next)
                for (Vec2i cell : cells) // a dead end: continues beside another cell of the hole
                    if (auto found = beside(cell, draft.directions)) origin = cell, next = found;
            if (!next) return;
            cells.push_back(*next);
            if (draft.rand.real() < restless) origin = *next;
        }
    }

    // Opens the cells of the hole. Ore in them is moved to cells nearby.
    void open() {
        std::vector<std::pair<Vec2i, int>> ore;
        for (Vec2i cell : cells) {
            int id = draft.map.getResourcev(cell);
            if (id >= TILE_IRON && id <= TILE_SAND) ore.emplace_back(cell, id);
            draft.map.clearResource(cell);
        }
        // Ore waits until all cells are open. Placed earlier, it could land in a cell of this hole
        // that is yet to be cleared.
        for (auto [cell, id] : ore) scatterResource(cell, id);
    }

private:
    bool has(Vec2i cell) const { return std::find(cells.begin(), cells.end(), cell) != cells.end(); }
    bool canJoin(Vec2i cell) const {
        int id = draft.map.getResourcev(cell);
        // Refusing cells it already has keeps the list free of duplicates, so its length is the
        // hole's size.
        return (id <= TILE_SAND || id == TILE_DIRT_START) && !has(cell);
    }
    std::optional<Vec2i> beside(Vec2i cell, std::array<Vec2i, 4>& ways) {
        shuffle(ways, draft.rand);
        for (Vec2i way : ways)
            if (canJoin(cell + way)) return cell + way;
        return {};
    }
    bool isSurrounded(Vec2i cell) const { // whether all cells around it belong to the hole
        return std::all_of(CONST.DIRECTIONS.begin(), CONST.DIRECTIONS.end(),
                           [&](Vec2i direction) { return has(cell + direction); });
    }
    // Searches along four straight lines, 1 to 98 cells away, for the nearest dirt inside the
    // mine. Finding none fails the whole generation.
    void scatterResource(Vec2i from, int id) {
        for (int distance = 1; distance < 99; ++distance) {
            shuffle(draft.directions, draft.rand);
            for (Vec2i direction : draft.directions) {
                Vec2i cell = from + direction * distance;
                if (draft.map.getBiomev(cell) < 0 || draft.map.getResourcev(cell) != TILE_DIRT_START)
                    continue;
                draft.map.setResourcev(cell, id);
                return;
            }
        }
        draft.report.error("Failsafe reached: scatter resources maxed out");
    }

    Draft& draft;
    Draft::Cells cells;
};
} // namespace

void generateHoles(Draft& draft, int averageBiomeSize) {
    const MapArchetype& a = draft.a;
    for (int biome = 0; biome <= draft.maxBiome; ++biome) {
        Draft::Cells cells = draft.map.getBiomeCellsByIndex(biome);
        double share = double(cells.size()) / std::max(1, averageBiomeSize);
        // A layer of 300 cells against an average of 200 has a share of 1.5, so 4 holes per biome
        // become 6 before the random factor.
        int holes =
            roundHalfAway(share * a.holesPerBiome * drawFactor(draft.rand, a.holesPerBiomeRandomness));
        // All holes of the layer share these tries. Each special tile picked uses one up, and at 0
        // the layer gets no more holes.
        int failsafe = 99;
        for (; holes > 0 && !cells.empty(); --holes) {
            auto pick = [&] { return cells[draft.rand.whole() % cells.size()]; };
            Vec2i start = pick();
            while (isSpecialTile(draft.map.getResourcev(start)) && --failsafe > 0) start = pick();
            if (failsafe <= 0) break;
            double size = a.holeSizeBase + biome * a.holeSizePerBiome;
            Hole hole(draft, start);
            hole.grow(roundHalfAway(size * drawFactor(draft.rand, a.holeSizeRandomness)));
            hole.open();
        }
    }
}
