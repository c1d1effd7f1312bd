#include "content/map/generation/Draft.h"
#include "engine/math/Shuffle.h"
#include <algorithm>

// ---- rock ----

// Assigns a hardness to each cell by noise. The noise is shifted until about as many cells are very soft as
// very hard.
void generateHardness(Draft& draft) {
    const MapArchetype& a = draft.a;
    Noise noise = a.hardnessNoise.noise;
    noise.seed = uint64_t(draft.seed + 3);
    Draft::Cells cells = draft.map.getUsedBiomeCells();
    std::vector<double> heights;
    for (Vec2i cell : cells) {
        double calm = std::min(1.0, std::pow(0.16 * cell.length(), 2)); // little variation near the entrance
        heights.push_back(noise.at(cell.x * 10, cell.y * 10) * calm);
    }

    double shift = 0, count = double(cells.size());
    auto grade = [&](double height, double offset, double least, double most) {
        return cut(clamp(shift + offset + 2 + height * a.hardnessScale, least, most));
    };
    for (int pass = 0; pass < 10; ++pass) {
        int soft = 0, hard = 0;
        for (double height : heights) {
            int found = grade(height, 0, HARDNESS_VERY_SOFT, HARDNESS_VERY_HARD);
            soft += found == HARDNESS_VERY_SOFT, hard += found == HARDNESS_VERY_HARD;
        }
        if (std::abs(soft - hard) < count * 0.0025) break;
        shift += 2 * (soft - hard) / count;
    }
    for (size_t i = 0; i < cells.size(); ++i)
        draft.map.setHardnessv(cells[i], grade(heights[i], a.hardnessOffset, a.hardnessMin, a.hardnessMax));
}

// ---- ore drifts apart ----
namespace {
// How strongly a cell pushes ore away: its strength, which grows with the depth, divided by the square or the
// cube of the distance. Very weak pushes are ignored.
struct Push {
    double strength, addition = 0, perRow = 0;
    int power;
    double weakest;
};

struct Source {
    Vec2i cell;
    double strength, reach; // `reach` is the square of a distance
    int power;
};

void addSources(std::vector<Source>& sources, const Draft::Cells& cells, const Push& push) {
    for (Vec2i cell : cells) {
        double strength = push.strength + push.addition * std::round(cell.y * push.perRow);
        if (strength > 0)
            sources.push_back(
                {cell, strength, std::pow(strength / push.weakest, 2.0 / push.power), push.power});
    }
}

// The step by which ore moves away from all sources: at most one cell to the side and one up or down.
Vec2i stepAway(Vec2i from, const std::vector<Source>& sources, const std::vector<Source>& others) {
    double x = 0, y = 0;
    for (auto* list : {&sources, &others})
        for (const Source& source : *list) {
            int dx = from.x - source.cell.x, dy = from.y - source.cell.y, squared = dx * dx + dy * dy;
            if (squared > source.reach || squared == 0) continue; // 0: this very piece of ore
            double distance = std::sqrt(squared);
            double push = source.strength / (source.power == 3 ? squared * distance : squared) / distance;
            x += dx * push, y += dy * push;
        }
    double length = std::hypot(x, y);
    return length > 0.2 ? Vec2i(roundHalfAway(x / length), roundHalfAway(y / length)) : Vec2i();
}

// Spreads one kind of ore evenly. Each round moves every piece by at most one cell, and only through dirt.
// The pushes are computed from the positions at the beginning of the round. With `settles`, it stops early
// once the ore as a whole hardly drifts any more.
void spread(Draft& draft, int ore, const Push& own, const std::vector<Source>& fixed, bool settles) {
    MapData& map = draft.map;
    Vec2i moved;
    Vec2 average;
    for (int round = 0, calm = 0; round < 100 && calm < 5; ++round) {
        Draft::Cells cells = map.getResourceCellsById(ore);
        shuffle(cells, draft.rand);
        std::vector<Source> others;
        addSources(others, cells, own);
        for (Vec2i cell : cells) {
            Vec2i step = stepAway(cell, others, fixed);
            if (map.getResourcev(cell + step) != TILE_DIRT_START) continue;
            map.setResourcev(cell + step, ore);
            map.setResourcev(cell, TILE_DIRT_START);
            moved += step;
        }
        average = average * 0.5 + Vec2(moved) * 0.5;
        if (settles && average.distanceTo(Vec2(moved)) < 1) ++calm;
    }
}

void generateScattered(Draft& draft, int ore, double rate, size_t mineSize, const Push& own,
                       const std::vector<Source>& fixed) {
    Draft::Cells dirt = draft.map.getResourceCellsById(TILE_DIRT_START);
    shuffle(dirt, draft.rand);
    size_t count =
        std::min(dirt.size(), size_t(roundHalfAway(std::max(0.0, rate * 0.001 * double(mineSize)))));
    for (size_t i = 0; i < count; ++i) draft.map.setResourcev(dirt[i], ore);
    spread(draft, ore, own, fixed, true);
}
} // namespace

// The cells of the border outside the mine: the largest connected group. Rings around gaps in the mine are
// smaller.
Draft::Cells findOutsideBorderCells(const MapData& map) {
    MapData open = map;
    Draft::Cells cells = map.getUsedResourceCells(), largest;
    for (auto start = cells.rbegin(); start != cells.rend(); ++start) {
        if (open.getResourcev(*start) < 0) continue;
        Draft::Cells group{*start};
        open.clearResource(*start);
        for (size_t next = 0; next < group.size(); ++next)
            for (Vec2i direction : CONST.DIRECTIONS)
                if (Vec2i beside = group[next] + direction; open.getResourcev(beside) >= 0) {
                    open.clearResource(beside);
                    group.push_back(beside);
                }
        if (group.size() > largest.size()) largest = std::move(group);
    }
    return largest;
}

void generateIronClusters(Draft& draft, const Draft::Cells& shuffledCells, const Draft::Cells& border) {
    double wanted = std::round(draft.a.ironClusterRate * 0.001 * double(shuffledCells.size()));
    for (size_t i = 0; i < shuffledCells.size() && double(i) < wanted; ++i)
        draft.map.setResourcev(shuffledCells[i], TILE_IRON);
    std::vector<Source> fixed;
    addSources(fixed, border, {.strength = 10, .addition = 0.02, .perRow = 2, .power = 3, .weakest = 0.002});
    spread(
        draft, TILE_IRON,
        {.strength = 20, .addition = 5, .perRow = draft.a.ironClusterSizePerY, .power = 2, .weakest = 0.02},
        fixed, false);
}

void generateWater(Draft& draft, const Draft::Cells& ironCentres, size_t cells, const Draft::Cells& border) {
    std::vector<Source> fixed;
    addSources(fixed, ironCentres, {.strength = 5, .power = 3, .weakest = 0.001});
    addSources(fixed, border, {.strength = 22, .power = 3, .weakest = 0.001});
    generateScattered(draft, TILE_WATER, draft.a.waterRate, cells,
                      {.strength = 30, .addition = 1, .perRow = 0.5, .power = 2, .weakest = 0.001}, fixed);
}

void generateCobalt(Draft& draft, const Draft::Cells& ironCentres, size_t cells, const Draft::Cells& border) {
    std::vector<Source> fixed;
    addSources(fixed, ironCentres, {.strength = 10, .power = 2, .weakest = 0.001});
    addSources(fixed, border, {.strength = 20, .power = 3, .weakest = 0.001});
    generateScattered(draft, TILE_SAND, draft.a.cobaltRate, cells,
                      {.strength = 100, .addition = 1, .perRow = 2, .power = 2, .weakest = 0.01}, fixed);
}

// Removes an even share of the ore from each layer. Only iron exists at this stage, so the rates for water
// and sand have no effect.
void adjustOreAmounts(Draft& draft) {
    auto thin = [&](int ore, double rate) {
        std::vector<Draft::Cells> byBiome(size_t(draft.maxBiome) + 1);
        for (Vec2i cell : draft.map.getResourceCellsById(ore))
            if (int biome = draft.map.getBiomev(cell); biome >= 0) byBiome[size_t(biome)].push_back(cell);
        double due = 0;
        for (auto& cells : byBiome) {
            shuffle(cells, draft.rand);
            for (Vec2i cell : cells) {
                due += rate;
                if (due <= 1) continue;
                due -= 1;
                draft.map.setResourcev(cell, TILE_DIRT_START);
            }
        }
    };
    thin(TILE_IRON, draft.a.ironClusterRemovalRate);
    thin(TILE_WATER, draft.a.waterRemovalRate);
    thin(TILE_SAND, draft.a.cobaltRemovalRate);
}

// Grows veins of iron around the given centres. Deeper centres get more iron.
void expandIronClusters(Draft& draft, const Draft::Cells& centres) {
    const MapArchetype& a = draft.a;
    for (Vec2i centre : centres) {
        double perRow = a.ironClusterSizePerY - 0.5 * a.ironClusterSizeRandomness +
                        a.ironClusterSizeRandomness * draft.rand.real();
        int goal = roundHalfAway(a.ironClusterSizeBase + centre.y * perRow);
        Draft::Cells cluster{centre};
        for (int attempt = 0; attempt < 50 && int(cluster.size()) < goal; ++attempt) {
            Vec2i from = cluster[draft.rand.whole() % cluster.size()];
            shuffle(draft.directions, draft.rand);
            for (Vec2i direction : draft.directions) {
                if (draft.map.getResourcev(from + direction) != TILE_DIRT_START) continue;
                draft.map.setResourcev(from + direction, TILE_IRON);
                cluster.push_back(from + direction);
                break;
            }
        }
    }
}
