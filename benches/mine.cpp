// A thousand mines of each size, with the chambers that they have in a run. One of each is left as a picture.
#include "benches/Bench.h"
#include "content/map/MapDataView.h"
#include "content/map/generation/TileDataGenerator.h"
#include "engine/scene/Program.h"
#include <cstdio>
#include <vector>

// Both halves of a mine for two teams lie ready: how long does the picture wait while they are put together?
static void joining() {
    MapArchetype archetype = MapArchetype::load("versus").value();
    archetype.ensureNoiseExists();
    TileDataGenerator halves[2];
    for (int i : {0, 1}) {
        halves[i].init(archetype, i, "team" + std::to_string(i + 1));
        halves[i].generate();
    }
    atMost("mine, two teams: joining", milliseconds([&] {
               Vec2i offset = TileDataGenerator::mergeMapBoundaries(halves[0], halves[1]);
               TileDataGenerator joiner;
               joiner.merge_tiledata(halves[0].popTileData(), halves[1].popTileData(), offset);
           }, 1),
           "ms", 2);
}

BENCH(mine) {
    Program program({.files = Files::besideProgram("kolv-benches")});
    program.enter();
    program.log.listen([](Log::Level, std::string_view) {}, true);
    program.settings.files.player.makeFolder("mines");

    struct Size {
        std::string name;
        int gadgets;
        double milliseconds; // at most
    };
    for (const Size& size : {Size{"small", 2, 30}, {"medium", 3, 50}, {"large", 4, 110}, {"huge", 5, 200}}) {
        MapArchetype archetype = MapArchetype::load("regular-" + size.name).value();
        archetype.ensureNoiseExists();
        archetype.gadgets = size.gadgets;
        archetype.powercores = 1;

        constexpr int COUNT = 1000;
        int failed = 0;
        std::vector<double> took;
        for (int seed = 0; seed < COUNT; ++seed) {
            TileDataGenerator generator;
            generator.init(archetype, seed, "team1");
            took.push_back(milliseconds([&] { generator.generate(); }, 1));
            failed += !generator.finishedSuccessful || generator.getMineableTileCount() < 300;
            if (seed == 0)
                program.settings.files.player.writeBytes("mines/" + size.name + ".png",
                                                         pictureOf(*generator.popTileData(), 6).toPng());
        }
        std::ranges::nth_element(took, took.begin() + COUNT / 2);
        atMost("mine, " + size.name + ": failed", failed, "of 1000", COUNT / 100.0);
        atMost("mine, " + size.name + ": making one", took[COUNT / 2], "ms", size.milliseconds);
    }
    joining();
    std::printf("pictures: %s\n", program.settings.files.player.fullPath("mines").c_str());
}
