// A mine in the making, and the stages that make it. All stages share one sequence of random numbers. The
// same seed gives the same mine only as long as their order stays the same, so each number is drawn in a
// statement of its own.
#pragma once
#include "content/map/generation/GenerationReport.h"
#include "game/mine/MapArchetype.h"
#include "game/mine/MapData.h"
#include "systems/Const.h"
#include <atomic>

struct Draft {
    using Cells = MapData::Cells;

    const MapArchetype& a;
    const int64_t seed;
    MapData& map;
    GenerationReport& report;
    std::atomic<double>& gen_stage;

    Random rand{uint64_t(seed)};
    // Stages shuffle these lists, and later stages use them in that order.
    std::array<Vec2i, 4> directions = CONST.DIRECTIONS, diagonals = CONST.DIAGONALS;
    int maxBiome = 0; // index of the deepest layer
};

// ---- outline: OutlineStages.cpp ----
bool generate_base_shape(Draft& draft);     // false if the mine is far from the wanted size
void generate_border_prepass(Draft& draft); // a ring that no stage grows through
void generate_border(Draft& draft);
void generate_fixed_entrance(Draft& draft);

// ---- layers, each with a biome of its own: BiomeStages.cpp ----
std::vector<double> calculate_biome_sizes(const MapArchetype& a, int cells);
void generate_biomes(Draft& draft);

// ---- rock and ore: OreStages.cpp ----
void generate_hardness(Draft& draft);
Draft::Cells findOutsideBorderCells(const MapData& map); // call this while only the border ring has contents
void generate_iron_clusters(Draft& draft, const Draft::Cells& shuffledCells, const Draft::Cells& border);
void adjust_ore_amounts(Draft& draft);
void expand_iron_clusters(Draft& draft, const Draft::Cells& centres);
void generate_water(Draft& draft, const Draft::Cells& ironCentres, size_t cells, const Draft::Cells& border);
void generate_cobalt(Draft& draft, const Draft::Cells& ironCentres, size_t cells, const Draft::Cells& border);

// ---- chambers: ChamberStages.cpp ----
constexpr std::array<Vec2i, 5> gadget_chamber_offset{{{0, 0}, {0, -1}, {1, 0}, {0, 1}, {1, 1}}};
constexpr std::array<Vec2i, 12> relic_chamber_offset{
    {{0, 0}, {-1, 0}, {-1, 1}, {0, -1}, {1, -1}, {0, 1}, {1, 0}, {1, 1}, {2, 0}, {2, 1}, {0, 2}, {1, 2}}};
bool tryPlace(MapData& map, const MapArchetype& a, int cellType, Vec2i anchor,
              std::span<const Vec2i> offsets);
void generate_gadget_chambers(Draft& draft);
void generate_power_cores(Draft& draft);
void generate_relics(Draft& draft);

// ---- open pockets: HoleStages.cpp ----
void generate_holes(Draft& draft, int averageBiomeSize);
