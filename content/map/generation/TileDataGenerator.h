// Generates a mine in a thread of its own. The same archetype (settings, see MapArchetype.h) and seed always
// give the same mine.
//   auto generator = std::make_unique<TileDataGenerator>();
//   if (!generator->start(archetype, seed, "team1")) ...            // no thread can start
//   if (!generator->isRunning()) {                                  // asked once a frame
//       generator->logReportToOutput();
//       if (generator->finishedSuccessful) grid = generator->popTileData();
//   }
// A generator that is deleted while it works stops after the present stage; the destructor waits for that.
#pragma once
#include "content/map/generation/GenerationReport.h"
#include "game/mine/MapArchetype.h"
#include "game/mine/MapData.h"
#include <atomic>
#include <semaphore>
#include <thread>

struct Draft;

class TileDataGenerator {
public:
    using Grid = std::shared_ptr<MapData>;

    TileDataGenerator() = default;
    ~TileDataGenerator();

    bool start(MapArchetype archetype, int64_t randSeed, std::string inTeamId);
    // To generate without a thread: call `init`, then `generate`.
    void init(MapArchetype archetype, int64_t randSeed, std::string inTeamId);
    void generate();

    // ---- during generation ----
    bool isRunning() const { return running; }
    std::atomic<double> genStage = 0; // 1 outline, 2 layers, 3 rock, 4 ring and ore, 5 entrance
    void cancel();                    // also ends the wait for the other half

    // ---- for two Kolvs: each half waits until both fit together, and then makes its border ----
    bool isWaitingForBoundariesMerge() const { return merge == Merge::Waiting; }
    void resumeGenerationAfterBoundariesMerge() { mayGoOn.release(); }
    // Marks this half as useless, as the other half has failed. Its generation still runs to the end.
    void markAsInvalid() { invalid = true; }
    bool isInvalid() const { return invalid; }
    // Divides the cells that both halves contain, up to a seam of two columns that both keep. Returns how far
    // the second half lies to the right of the first.
    static Vec2i mergeMapBoundaries(TileDataGenerator& team1, TileDataGenerator& team2);
    // Returns the distance for `mergeMapBoundaries` or `mergeTiledata` and changes nothing. If the same
    // generator is passed twice, the second half is the first one, mirrored.
    static Vec2i calculateMapOffset(TileDataGenerator& first, TileDataGenerator& second,
                                    double overlapThreshold = 0.06);
    // Joins two halves. Without a second grid the first one is mirrored. Returns none if there is no place
    // for a chamber.
    Grid mergeTiledata(Grid t1, Grid t2, Vec2i team2MapOffset);

    // ---- after generation ----
    bool finishedSuccessful = false;
    GenerationReport report;
    void logReportToOutput() const;
    int getMineableTileCount() const { return grid->getMineableTileCount(); }
    // The grid stays here, too, as `calculateMapOffset` may still read it.
    Grid popTileData() const { return grid; }

    MapArchetype a;
    int64_t genSeed = 0;
    std::string teamId = "team1";

private:
    enum class Merge : uint8_t { NotYet, Waiting, Done };
    template <class Work> void stage(double number, std::string_view name, Work work);
    void generateResources(Draft& draft);
    void waitForOtherHalf();

    Grid grid = std::make_shared<MapData>();
    std::thread thread;
    std::atomic<bool> running = false, cancelled = false, invalid = false;
    std::atomic<Merge> merge = Merge::NotYet;
    std::counting_semaphore<> mayGoOn{0};
};
