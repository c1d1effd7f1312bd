#include "content/map/generation/Draft.h"
#include "content/map/generation/WorkingGrid.h"

namespace {
// How much less a cell suits the mine, the farther out or the deeper it lies: 0 up to the distance `start`,
// then growing by a power. The archetype (see MapArchetype.h) has one for each direction.
struct Slope {
    double start, length, factor, exponent;
    double at(double distance) const {
        if (length == 0) return 0;
        return std::pow(factor * std::max(0.0, distance - start) / length, exponent);
    }
};
double squared(double x) { return x * x; }

// How well each cell suits the mine's outline, from noise and the archetype's slopes.
std::vector<double> viabilities(const Draft& draft, const WorkingGrid& grid) {
    const MapArchetype& a = draft.a;
    Noise large = a.viabilityLargeNoise.noise, small = a.viabilitySmallNoise.noise;
    large.seed = uint64_t(draft.seed + 1);
    small.seed = uint64_t(draft.seed + 2);

    double bottom = std::round(a.depth * a.stopDepthAtFraction);
    double edge = std::round(a.width * 0.5 * a.stopWidthAtFraction);
    double mouth = std::round(a.depth * a.entryTighteningUntil);
    Slope tooDeep{bottom, a.depth - bottom, a.stopDepthFactor, a.stopDepthExponent};
    Slope tooWide{edge, 0.5 * a.width - edge, a.stopWidthFactor, a.stopWidthExponent};

    std::vector<double> all(size_t(grid.size()), -INFINITY);
    for (int x = -a.width; x < a.width; ++x)
        for (int y = 0; y < 2 * a.depth; ++y) {
            double side = std::abs(x);
            double narrow = mouth == 0 ? 0
                                       : std::pow(std::max(0.0, mouth - y) / mouth, a.entryTighteningYExp) *
                                             std::pow(side, a.entryTighteningXExp);
            double thinTop = std::max(0.0, std::pow(std::max(0, 10 - y), 3) -
                                               squared(std::max(0.0, a.thinTopFactor - side)));
            double core = std::max(0.0, std::max(0.0, a.keepCoreStrength * (a.width - side * side)) -
                                            squared(std::max(0.0, y - a.depth * a.keepCoreFalloffY)));
            all[size_t(grid.indexOf({x, y}))] = a.viabilityBase +
                                                a.viabilityLargeNoiseStrength * large.at(x, y) +
                                                a.viabilitySmallNoiseStrength * small.at(x, y) -
                                                tooWide.at(side) - tooDeep.at(y) - narrow - thinTop + core;
        }
    return all;
}

void eachAround(Vec2i cell, auto visit) { // also visits the cell itself
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y) visit(cell + Vec2i(x, y));
}
} // namespace

// Chooses the cells of the mine: those with a viability of at least 0 that are connected with (0, 0). All
// viabilities are raised or lowered together until the mine has the wanted size.
bool generateBaseShape(Draft& draft) {
    const MapArchetype& a = draft.a;
    WorkingGrid grid(a);
    std::vector<double> viability = viabilities(draft, grid);
    int passes = a.tileCount > 0 ? 10 : 1, closest = 0;
    double allowedMiss = std::max(60.0, a.tileCount * a.maxTileCountDeviation), raised = 0;

    for (int pass = 0; pass < passes; ++pass) {
        draft.genStage = 1 + pass * 0.01;
        for (int i = 0; i < grid.size(); ++i)
            grid[i] = viability[size_t(i)] + raised >= 0 ? WorkingGrid::UNASSIGNED : WorkingGrid::NONE;
        int size = grid.fill(grid.indexOf({0, 0}), WorkingGrid::UNASSIGNED, 0), missing = a.tileCount - size;

        bool fits = std::abs(missing) < allowedMiss;
        if (fits) draft.report.log(formatted("Generated Tile Count: %s", size));
        if (fits || a.tileCount <= 0) {
            for (int i = 0; i < grid.size(); ++i)
                if (grid[i] == 0) draft.map.setBiomev(grid.cellOf(i), 0);
            return true;
        }
        if (std::abs(missing) < std::abs(a.tileCount - closest)) closest = size;
        double most = 200.0 / (pass + 1);
        raised += clamp(missing * 0.01 * passes / (pass + 1), -most, most);
    }
    draft.report.error(formatted("Map did not reach sufficient size. Expected size is %s tiles, but closest "
                                 "achieved size is %s",
                                 a.tileCount, closest));
    return false;
}

void generateBorderPrepass(Draft& draft) {
    for (Vec2i cell : draft.map.getUsedBiomeCells())
        eachAround(cell, [&](Vec2i near) {
            if (draft.map.getBiomev(near) < 0) draft.map.setResourcev(near, TILE_BORDER);
        });
}

void generateBorder(Draft& draft) {
    draft.map.setBiomev({0, 0}, 0);
    for (Vec2i cell : draft.map.getUsedBiomeCells())
        eachAround(cell, [&](Vec2i near) {
            if (draft.map.getBiomev(near) >= 0) return;
            draft.map.setBiomev(near, draft.map.getBiomev(cell));
            draft.map.setResourcev(near, TILE_BORDER);
            draft.map.setHardnessv(near, HARDNESS_INDESTRUCTIBLE);
        });
}

// Makes the entrance: an open cell in the surface row, another open one below it, and then the first dirt to
// dig.
void generateFixedEntrance(Draft& draft) {
    for (Vec2i cell : {Vec2i(0, -1), Vec2i(-1, -2), Vec2i(0, -2), Vec2i(1, -2), Vec2i(0, 0)})
        draft.map.setBiomev(cell, 0);
    draft.map.clearResource({0, -1});
    draft.map.setResourcev({0, 0}, TILE_DIRT_START);
    for (int y = -2; y <= 0; ++y) draft.map.setHardnessv({0, y}, HARDNESS_MEDIUM);
}
