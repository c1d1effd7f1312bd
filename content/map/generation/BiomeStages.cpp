#include "content/map/generation/Draft.h"
#include "content/map/generation/WorkingGrid.h"

namespace {
constexpr int NONE = WorkingGrid::NONE, UNASSIGNED = WorkingGrid::UNASSIGNED;

// Grows a layer until it has its size, by random cells beside it that belong to no layer yet.
void grow(WorkingGrid& grid, int biome, std::vector<int> touching, int cells, Random& rand) {
    while (!touching.empty() && cells > 0) {
        int drawn = rand.whole(0, int(touching.size()) - 1);
        int index = std::exchange(touching[size_t(drawn)], touching.back());
        touching.pop_back();
        if (grid[index] != UNASSIGNED) continue;
        grid[index] = biome;
        --cells;
        for (int next : grid.around(index)) touching.push_back(next);
    }
}

// Cells beside and below a layer that belong to no layer yet: the next one can begin there. A cell that
// touches several cells of the layer is listed several times, and so is chosen more often.
std::vector<int> borderOf(const WorkingGrid& grid, int biome) {
    std::vector<int> border;
    for (int i = 0; i < grid.size(); ++i) {
        if (grid[i] != biome) continue;
        auto [right, left, below, above] = grid.around(i);
        for (int next : {right, left, below})
            if (grid[next] == UNASSIGNED) border.push_back(next);
    }
    return border;
}

// Merges a patch of cells with a neighbouring layer: the one that the search from `start` meets last.
void fillToClosest(WorkingGrid& grid, int start) {
    constexpr int REACHED = -2;
    int own = grid[start], closest = 0;
    std::vector<int> queue{start}, patch;
    for (size_t next = 0; next < queue.size(); ++next) {
        int index = queue[next];
        if (grid[index] == own) {
            grid[index] = REACHED;
            patch.push_back(index);
            for (int beside : grid.around(index)) queue.push_back(beside);
        } else if (grid[index] >= 0) {
            closest = grid[index];
        }
    }
    for (int index : patch) grid[index] = closest;
}

void removeIslands(WorkingGrid& grid, int largest) {
    constexpr int COUNTED = 100;
    WorkingGrid counting = grid;
    for (int i = 0; i < grid.size(); ++i) {
        if (counting[i] < 0 || counting[i] >= COUNTED) continue;
        int size = counting.fill(i, grid[i], COUNTED);
        if (size > 0 && size <= largest) fillToClosest(grid, i);
    }
}

// A cell that sticks out of its layer is taken out of it, except at the edge of the mine. Each check already
// takes the changes before it into account.
void smooth(WorkingGrid& grid) {
    for (int i = 0; i < grid.size(); ++i) {
        if (grid[i] == NONE || grid[i] == UNASSIGNED) continue;
        int same = 0, outside = 0;
        for (int next : grid.around(i)) same += grid[next] == grid[i], outside += grid[next] == NONE;
        if (outside == 0 && same < 2) grid[i] = UNASSIGNED;
    }
}
} // namespace

std::vector<double> calculateBiomeSizes(const MapArchetype& a, int cells) {
    double left = (a.tileCount > 0 ? a.tileCount : cells) - a.firstBiomeSize;
    std::vector<double> sizes{a.firstBiomeSize};
    while (left > 0) {
        double next = clamp(sizes.back() * a.biomeSizeMultiplier + a.biomeSizeAddition, a.firstBiomeSize,
                            a.biomeMaxSize);
        // This is the last layer if too few cells are left for another one, or all numbers for layers are
        // used.
        bool isLast = left < 0.4 * next || sizes.size() == UNASSIGNED;
        if (isLast) {
            sizes.back() += left;
            break;
        }
        sizes.push_back(std::min(left, next));
        left -= next;
    }
    return sizes;
}

void generateBiomes(Draft& draft) {
    Draft::Cells cells = draft.map.getUsedBiomeCells();
    std::vector<double> sizes = calculateBiomeSizes(draft.a, int(cells.size()));
    int count = int(sizes.size());
    draft.maxBiome = count - 1;

    WorkingGrid grid(draft.a);
    for (Vec2i cell : cells) grid[grid.indexOf(cell)] = UNASSIGNED;

    draft.report.timed("biome-floodfill", [&] {
        std::vector<int> start;
        for (int i = 0; i < grid.size() && start.empty(); ++i)
            if (grid[i] == UNASSIGNED) start.push_back(i);
        for (int biome = 0; biome < count; ++biome) {
            grow(grid, biome, start, int(sizes[size_t(biome)]), draft.rand);
            start = borderOf(grid, biome);
        }
    });
    draft.report.timed("biome-island-removal",
                       [&] { removeIslands(grid, std::min(25, int(int(cells.size()) / count * 0.2))); });
    draft.report.timed("biome-cleanup-kernel", [&] {
        for (int pass = 0; pass < draft.a.biomeCleanupPasses; ++pass) smooth(grid);
    });
    draft.report.timed("biome-fill-unreached", [&] {
        for (int i = 0; i < grid.size(); ++i)
            if (grid[i] == UNASSIGNED) fillToClosest(grid, i);
    });

    std::vector<int> reached(sizes.size());
    for (Vec2i cell : cells) {
        int biome = grid[grid.indexOf(cell)];
        ++reached[size_t(biome)];
        draft.map.setBiomev(cell, biome);
    }
    for (size_t biome = 0; biome < sizes.size(); ++biome)
        draft.report.log(formatted("Biome %s - size %s (deviation %.2f)", biome, reached[biome],
                                   std::fabs(reached[biome] / sizes[biome] - 1)));
}
