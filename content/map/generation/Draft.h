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
    std::atomic<double>& genStage;

    Random rand{uint64_t(seed)};
    // Stages shuffle these lists, and later stages use them in that order.
    std::array<Vec2i, 4> directions = CONST.DIRECTIONS, diagonals = CONST.DIAGONALS;
    int maxBiome = 0; // index of the deepest layer
};

// ---- outline: OutlineStages.cpp ----
bool generateBaseShape(Draft& draft);     // false if the mine is far from the wanted size
void generateBorderPrepass(Draft& draft); // marks the border: rings around the mine and its gaps
void generateBorder(Draft& draft);
void generateFixedEntrance(Draft& draft);

// ---- layers, each with a biome of its own: BiomeStages.cpp ----
std::vector<double> calculateBiomeSizes(const MapArchetype& a, int cells);
void generateBiomes(Draft& draft);

// ---- rock and ore: OreStages.cpp ----
void generateHardness(Draft& draft);
Draft::Cells findOutsideBorderCells(const MapData& map); // call this while only the border has contents
void generateIronClusters(Draft& draft, const Draft::Cells& shuffledCells, const Draft::Cells& border);
void adjustOreAmounts(Draft& draft);
void expandIronClusters(Draft& draft, const Draft::Cells& centres);
void generateWater(Draft& draft, const Draft::Cells& ironCentres, size_t cells, const Draft::Cells& border);
void generateCobalt(Draft& draft, const Draft::Cells& ironCentres, size_t cells, const Draft::Cells& border);

// ---- chambers: ChamberStages.cpp ----
constexpr std::array<Vec2i, 5> gadgetChamberOffset{{{0, 0}, {0, -1}, {1, 0}, {0, 1}, {1, 1}}};
constexpr std::array<Vec2i, 12> relicChamberOffset{
    {{0, 0}, {-1, 0}, {-1, 1}, {0, -1}, {1, -1}, {0, 1}, {1, 0}, {1, 1}, {2, 0}, {2, 1}, {0, 2}, {1, 2}}};
bool tryPlace(MapData& map, const MapArchetype& a, int cellType, Vec2i anchor,
              std::span<const Vec2i> offsets);
void generateGadgetChambers(Draft& draft);
void generatePowerCores(Draft& draft);
void generateRelics(Draft& draft);

// ---- open pockets: HoleStages.cpp ----
void generateHoles(Draft& draft, int averageBiomeSize);
