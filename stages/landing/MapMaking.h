// Generates the mine of a run in threads: for two teams in two halves, which are then joined. If this fails,
// it tries again with another seed.
#pragma once
#include "content/map/generation/TileDataGenerator.h"
#include <memory>
#include <vector>

class MapMaking {
public:
    enum class State : uint8_t { Working, Done, GivenUp };

    explicit MapMaking(MapArchetype archetype) : archetype(std::move(archetype)) {}
    State start();
    State update(); // call it once a frame
    std::shared_ptr<MapData> tileData;

    bool isRunning() const { return !running.empty(); }
    void warnOfStages(int second) const; // logs which part of the generation is still running, for developers

private:
    using Generator = std::unique_ptr<TileDataGenerator>;
    static constexpr int SEED_OFFEST_MULTIPLIER = 123, maximumMapGenerationAttemots = 15;
    static constexpr int LEAST_TILES = 300; // a mine with fewer tiles to dig counts as failed

    bool hasTwoHalves() const { return archetype.doubleKolvMap && !archetype.mirrorDoubleMap; }
    State begin(const std::string& teamId);
    State takeEnded(); // takes the result of one finished generator, if there is one
    State retry(const std::string& teamId);
    State retryAll();
    void mergeBorders();
    State take(Generator generator);
    State finish();

    MapArchetype archetype; // a copy, as repeated attempts change it
    std::vector<Generator> running, ready;
    int seedOffset = 0;
    Vec2i team2Offset;
};
