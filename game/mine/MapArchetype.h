// Settings for generating a mine. Each run adapts its own copy to the number of players, the difficulty and
// the world modifiers. Fractions refer to `width` and `depth`, rates to a thousand cells, removal rates to
// the cells with that ore.
#pragma once
#include "engine/core/Value.h"
#include "engine/math/Noise.h"
#include "engine/math/Random.h"
#include <array>
#include <optional>

struct MapArchetype {
    // Loads a file of content/map/generation/archetypes. None if it is missing; faults in it are logged.
    static std::optional<MapArchetype> load(std::string_view name);

    struct NoiseFile {
        std::string path; // without ending; "": no file
        Noise noise;
    };
    using Triple = std::array<double, 3>;

    // ---- base, spread and exponent from which randomizeValues draws the noise strengths ----
    Triple viabilityLargeRange{}, viabilitySmallRange{};

    bool generateResources = true;

    // ---- size ----
    int width = 80, depth = 40; // columns on each side of the middle; rows, at times a few more
    int tileCount = 0;          // number of cells wanted; 0: any
    double maxTileCountDeviation = 0.015;

    NoiseFile viabilityLargeNoise, viabilitySmallNoise, hardnessNoise;

    // ---- number of cells in each depth layer; each has its own biome ----
    double firstBiomeSize = 400, biomeMaxSize = 1400;
    double biomeSizeMultiplier = 1.05, biomeSizeAddition = 150; // growth from each layer to the next
    int biomeCleanupPasses = 1;

    // ---- outline: a cell belongs to the mine if the sum of these influences is at least 0 ----
    double viabilityLargeNoiseStrength = 60, viabilitySmallNoiseStrength = 10, viabilityBase = 110;
    double keepCoreStrength = 1.5, keepCoreFalloffY = 0.9; // keeps the middle of the mine free of gaps
    double stopDepthAtFraction = 0.5, stopDepthFactor = 10, stopDepthExponent = 2;
    // With these values the mine's width has no limit, as the limit would begin far outside.
    double stopWidthAtFraction = 10, stopWidthFactor = 10, stopWidthExponent = 2;
    double entryTighteningUntil = 0.6, entryTighteningYExp = 3, entryTighteningXExp = 2;
    double thinTopFactor = 30;
    // Unused, but older files contain them.
    double viabilityThinTopLength = 10, viabilityThinTopWidth = 22, viabilityThinTopStrength = 200;
    double viabilityStopDepthFactor = 0.1, viabilityStopWidthFactor = 0.07;

    // ---- rock ----
    double hardnessScale = 4, hardnessOffset = 0.4;
    int hardnessMin = 0, hardnessMax = 4;

    // ---- ore; cobalt is called sand in the game ----
    double ironClusterRate = 10, waterRate = 8, cobaltRate = 8;
    double ironClusterRemovalRate = 0.2, waterRemovalRate = 0.2, cobaltRemovalRate = 0.2;
    double ironClusterSizeBase = 1.5, ironClusterSizePerY = 0.2, ironClusterSizeRandomness = 0.02;

    // ---- chambers; depths are in rows. Those of relics count upward from the bottom ----
    int relics = 1, relicFirstDepth = 12, relicDepthStep = 12;
    int relicSwitches = 2;
    Vec2 relicSwitchDistanceRange{10, 20}, relicSwitchAngleRangePi{-0.2, 0.2};
    int gadgets = 3, gadgetFirstDepth = 15, gadgetDepthStep = 17;
    int powercores = 1, powercoreFirstDepth = 20, powercoreDepthStep = 24;

    // ---- holes ----
    double holeSizeBase = 5, holeSizePerBiome = 1, holeSizeRandomness = 0.3;
    int holesPerBiome = 3;
    double holesPerBiomeRandomness = 0;

    // ---- for two teams: each gets half of the mine ----
    bool doubleKolvMap = false, mirrorDoubleMap = false;
    bool hasIndependentHalves() const { return doubleKolvMap && !mirrorDoubleMap; }

    // Fields by name, for files and world modifiers. A noise field takes the path of its file.
    Value get(std::string_view field) const;
    bool set(std::string_view field, const Value& value); // false if there is no such field
    static std::vector<std::string_view> fieldNames();

    void ensureNoiseExists(); // adds default noise where none is set
    void randomizeValues(Random& rand);
};
