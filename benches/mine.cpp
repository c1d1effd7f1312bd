// Makes a thousand mines of each size, with two to five gadgets and a power core, and saves a picture of one
// of each.
#include "benches/Bench.h"
#include "content/map/MapDataView.h"
#include "content/map/generation/TileDataGenerator.h"
#include "engine/scene/Program.h"
#include <cstdio>
#include <vector>

// Measures how long the picture halts while the two halves of a versus mine are put together.
static void joining() {
    constexpr int MINES = 5;
    MapArchetype archetype = MapArchetype::load("versus").value();
    archetype.ensureNoiseExists();
    TileDataGenerator halves[2 * MINES];
    for (int i = 0; i < 2 * MINES; ++i) {
        // The team names alternate, so the halves lie in pairs: 0 with 1, 2 with 3.
        halves[i].init(archetype, i, "team" + std::to_string(i % 2 + 1));
        halves[i].generate();
    }
    // Each call of join uses up two halves, so it may run at most MINES times; a further call
    // would read past the array.
    int next = 0;
    auto join = [&] {
        TileDataGenerator &first = halves[next++], &second = halves[next++], joiner;
        // The offset is worked out before popTileData() takes the tiles out of both halves.
        Vec2i offset = TileDataGenerator::mergeMapBoundaries(first, second);
        joiner.mergeTiledata(first.popTileData(), second.popTileData(), offset);
    };
    atMost("mine, two teams: joining", milliseconds(join, MINES), "ms", 2);
}

BENCH(mine) {
    Program program({.files = Files::besideProgram("kolv-benches")});
    program.enter();
    program.log.listen([](Log::Level, std::string_view) {}, true);
    program.settings.files.player.makeFolder("mines");
    joining();

    struct Size {
        std::string name;
        int gadgets;
        double milliseconds; // the goal
    };
    for (const Size& size : {Size{"small", 2, 30}, {"medium", 3, 50}, {"large", 4, 110}, {"huge", 5, 200}}) {
        MapArchetype archetype = MapArchetype::load("regular-" + size.name).value();
        archetype.ensureNoiseExists();
        archetype.gadgets = size.gadgets;
        archetype.powercores = 1;

        constexpr int SEEDS = 1000;
        int failed = 0;
        std::vector<double> took;
        for (int seed = 0; seed < SEEDS; ++seed) {
            TileDataGenerator generator;
            generator.init(archetype, seed, "team1");
            // Only generate() is timed; init() stays out of the figure.
            took.push_back(milliseconds([&] { generator.generate(); }, 1));
            // A mine with fewer than 300 mineable tiles counts as failed even if the generator
            // reports success.
            failed += !generator.finishedSuccessful || generator.getMineableTileCount() < 300;
            // Comes after the tile count above, as popTileData() takes the tiles out of the
            // generator.
            if (seed == 0)
                program.settings.files.player.writeBytes("mines/" + size.name + ".png",
                                                         pictureOf(*generator.popTileData(), 6).toPng());
        }
        // Puts the median at index 500 without fully sorting the rest, so no other index of took
        // should be read as a rank. A few slow seeds hardly move it.
        std::ranges::nth_element(took, took.begin() + SEEDS / 2);
        // One in a hundred may fail, so 10 of the 1000.
        atMost("mine, " + size.name + ": failed", failed, "of 1000", SEEDS / 100.0);
        atMost("mine, " + size.name + ": making one", took[SEEDS / 2], "ms", size.milliseconds);
    }
    std::printf("pictures: %s\n", program.settings.files.player.fullPath("mines").c_str());
}
