// Joins the two halves of a mine for two Kolvs: the position of the second half, the cells that both halves
// have, and the common grid.
#include "content/map/generation/Draft.h"
#include "content/map/generation/TileDataGenerator.h"
#include <algorithm>

namespace {
constexpr int FARTHEST_MOVE_CELLS = 6; // how many cells a chamber may be moved

// Converts cells of the second half to the common grid. `way` is -1 if the half is mirrored.
struct Shift {
    int offset, way;
    Vec2i operator()(Vec2i cell) const { return {offset + way * cell.x, cell.y}; }
};

std::span<const Vec2i> patternOf(int id) {
    static constexpr Vec2i SINGLE[] = {{0, 0}};
    if (id == TILE_RELIC) return relicChamberOffset;
    if (id == TILE_RELIC_SWITCH) return SINGLE;
    return gadgetChamberOffset;
}

struct Site { // the place of a chamber
    int id;
    Vec2i anchor;
};
bool isAbove(Vec2i a, Vec2i b) { return std::pair(a.y, a.x) < std::pair(b.y, b.x); }

// Finds all chambers. As chambers may touch, it finds one at a time: the topmost remaining cell is always the
// top of a chamber.
std::vector<Site> sitesIn(const MapData& grid) {
    std::vector<Site> sites;
    for (int id : {TILE_RELIC, TILE_GADGET, TILE_NEST, TILE_SUPPLEMENT, TILE_RELIC_SWITCH}) {
        auto cells = grid.getResourceCellsById(id);
        std::ranges::sort(cells, isAbove);
        auto pattern = patternOf(id);
        Vec2i top = *std::ranges::min_element(pattern, isAbove);
        while (!cells.empty()) {
            Vec2i anchor = cells.front() - top;
            sites.push_back({id, anchor});
            for (Vec2i offset : pattern) std::erase(cells, anchor + offset);
        }
    }
    return sites;
}

// Whether all cells of the site are solid and free, and touch no chamber of the same kind, as the two would
// count as one.
bool hasRoom(const MapData& grid, const Site& site) {
    auto isFree = [&](Vec2i offset) {
        Vec2i cell = site.anchor + offset;
        int there = grid.getResourcev(cell);
        return there != TILE_EMPTY && there != TILE_BORDER && !isSpecialTile(there) &&
               std::ranges::none_of(CONST.DIRECTIONS,
                                    [&](Vec2i side) { return grid.getResourcev(cell + side) == site.id; });
    };
    return std::ranges::all_of(patternOf(site.id), isFree);
}

// Places the chamber at the nearest site with enough room.
bool placeNear(MapData& grid, const MapArchetype& a, Site site) {
    std::vector<Vec2i> steps;
    for (int x = -FARTHEST_MOVE_CELLS; x <= FARTHEST_MOVE_CELLS; ++x)
        for (int y = -FARTHEST_MOVE_CELLS; y <= FARTHEST_MOVE_CELLS; ++y) steps.emplace_back(x, y);
    std::ranges::stable_sort(steps, {}, [](Vec2i step) { return step.x * step.x + step.y * step.y; });
    auto found =
        std::ranges::find_if(steps, [&](Vec2i step) { return hasRoom(grid, {site.id, site.anchor + step}); });
    return found != steps.end() && tryPlace(grid, a, site.id, site.anchor + *found, patternOf(site.id));
}

// Finds the distance at which the halves have the share `threshold` of their cells in common.
int offsetFor(TileDataGenerator& first, TileDataGenerator& second, bool isMirrored, double threshold) {
    const MapData &left = *first.popTileData(), &right = *second.popTileData();
    auto cells = right.getUsedBiomeCells();
    double all = double(left.getUsedBiomeCells().size() + cells.size());
    auto shared = [&](int offset) {
        Shift shift{offset, isMirrored ? -1 : 1};
        return double(std::ranges::count_if(cells,
                                            [&](Vec2i cell) { return left.getBiomev(shift(cell)) >= 0; })) /
               all;
    };
    int offset = int(std::round((left.getSize().x + right.getSize().x) * 0.38)), direction = 0;
    for (int steps = offset; steps > 0; --steps) {
        double excess = shared(offset) - threshold;
        int way = excess > 0 ? 1 : -1;
        if (excess == 0 || direction == -way) return offset;
        offset += direction = way;
    }
    first.report.log("failed to place second map in the right distance to my map");
    second.report.log("failed to place my map in the right distance to the first one");
    return offset;
}
} // namespace

Vec2i TileDataGenerator::calculateMapOffset(TileDataGenerator& first, TileDataGenerator& second,
                                            double overlapThreshold) {
    return {offsetFor(first, second, first.grid == second.grid, overlapThreshold), 0};
}

// Of the cells that both halves have, each half keeps those on its side of the middle, and all cells of its
// chambers. The two columns in the middle stay in both.
Vec2i TileDataGenerator::mergeMapBoundaries(TileDataGenerator& team1, TileDataGenerator& team2) {
    MapData &left = *team1.grid, &right = *team2.grid;
    Vec2i offset = calculateMapOffset(team1, team2);
    Recti area = right.getUsedRect();
    int middle = (left.getUsedRect().position.x + offset.x + area.position.x + area.size.x) / 2;
    for (Vec2i cell : right.getUsedBiomeCells()) {
        Vec2i there = cell + offset;
        if (left.getBiomev(there) < 0 || (there.x <= middle && there.x >= middle - 1)) continue;
        bool isLeftsChamber = isSpecialTile(left.getResourcev(there)),
             isRightsChamber = isSpecialTile(right.getResourcev(cell));
        if (isLeftsChamber && isRightsChamber) continue; // one of the two chambers is moved later
        bool leftGivesWay = isLeftsChamber || isRightsChamber ? isRightsChamber : there.x > middle;
        leftGivesWay ? left.setBiomev(there, TILE_EMPTY) : right.setBiomev(cell, TILE_EMPTY);
    }
    team1.merge = team2.merge = Merge::Done;
    return offset;
}

// Where both halves have a cell, the lower hardness counts, and an open cell wins over ore, ore over dirt,
// and dirt over border. Chambers of the first half stay where they are; those of the second are placed again
// as a whole.
TileDataGenerator::Grid TileDataGenerator::mergeTiledata(Grid t1, Grid t2, Vec2i team2MapOffset) {
    Shift shift{team2MapOffset.x, t2 ? 1 : -1};
    if (!t2) t2 = t1;
    grid->clear();
    auto write = [&](Vec2i cell, int biome, int hardness, int resource) {
        grid->setBiomev(cell, biome);
        grid->setHardnessv(cell, hardness);
        grid->setResourcev(cell, resource);
    };
    for (Vec2i cell : t1->getUsedBiomeCells())
        write(cell, t1->getBiomev(cell), t1->getHardnessv(cell), t1->getResourcev(cell));
    for (Vec2i cell : t2->getUsedBiomeCells()) {
        Vec2i there = shift(cell);
        int biome = t2->getBiomev(cell), hardness = t2->getHardnessv(cell), resource = t2->getResourcev(cell);
        if (isSpecialTile(resource)) resource = TILE_DIRT_START;
        if (int known = grid->getBiomev(there); known >= 0) {
            int content = grid->getResourcev(there);
            if (isSpecialTile(content)) continue;
            biome = std::min(biome, known);
            hardness = std::min(hardness, grid->getHardnessv(there));
            resource = std::min(resource, content);
        }
        write(there, biome, hardness, resource);
    }
    for (Site site : sitesIn(*t2)) {
        auto [least, most] = std::ranges::minmax(patternOf(site.id), {}, &Vec2i::x);
        site.anchor = shift(site.anchor); // only the position is mirrored, never the chamber's own pattern
        if (shift.way < 0) site.anchor.x -= least.x + most.x;
        if (!placeNear(*grid, a, site)) return nullptr;
    }
    return grid;
}
