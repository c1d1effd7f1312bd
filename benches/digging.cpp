// The cost of digging in a mine, and of the light that runs into open cells. For the light, a mine is open
// except for its first cell: once that breaks, the light runs through all of it.
#include "benches/Bench.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/generation/TileDataGenerator.h"
#include "content/map/tile/Tile.h"
#include "content/map/tile/Tiles.h"
#include "content/shared/Carryable.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include <malloc.h>
#include <string>

namespace {
struct Mine {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    Map* map;

    explicit Mine(const std::string& size, bool isOpen = false, int tiles = 0) {
        program.enter();
        program.log.listen([](auto, auto) {}, true);
        makeServices(program);
        GameWorld->prepareCleanData();
        MapArchetype archetype = MapArchetype::load("regular-" + size).value();
        archetype.ensureNoiseExists();
        archetype.generateResources = !isOpen;
        if (tiles > 0) archetype.tileCount = tiles;
        TileDataGenerator generator;
        generator.init(archetype, 5, "team1");
        generator.generate();
        map = program.root()->add(makeScene<Map>("content/map/Map"));
        Level->map = map;
        Level->drops = as<Drops>(map->dropSystem);
        map->biomes = Map::generateBiomes();
        map->setTileData(*generator.popTileData());
        map->init();
        map->revealInitialState();
        program.frame(STEP);
    }
    // Milliseconds until the light has run through an open mine.
    double flood() {
        return milliseconds([&] { map->getTile({0, 0})->remoteHit({}, 1e6, "team1", ""); }, 1);
    }
    // The median time in milliseconds to dig a tile, straight downward.
    double dig() {
        std::vector<double> took;
        for (int y = 0; y < 25; ++y) {
            Tile* tile = map->getTile({0, y});
            if (!tile) continue; // caves have no tiles
            took.push_back(
                milliseconds([&] { tile->remoteHit({0, -24}, 1e6, "team1", ""), program.frame(STEP); }, 1));
        }
        std::ranges::nth_element(took, took.begin() + long(took.size() / 2));
        return took[took.size() / 2];
    }
};
} // namespace

BENCH(digging) {
    auto best = [](auto measure) { return std::min({measure(), measure(), measure()}); };
    double half = best([] { return Mine("huge", true, 4000).flood(); });
    double whole = best([] { return Mine("huge", true, 8000).flood(); });
    atMost("light runs through 8,000 cells", whole, "ms", 100);
    atMost("twice the cells take", whole / half, "times as long", 2.3);

    double small = best([] { return Mine("small").dig(); }), huge = best([] { return Mine("huge").dig(); });
    atMost("a tile is dug in a huge mine", huge, "ms", 1);
    atMost("than in a small one it takes", huge / small, "times as long", 2);

    Mine mine("huge");
    size_t before = 0;
    int count = 0;
    for (Vec2i cell : mine.map->getTileData().getMineableTileCoords()) {
        if (mine.map->getTile(cell)) continue;
        mine.map->revealTile(Vec2(cell));
        if (count == 0) before = mallinfo2().uordblks; // includes the memory that all tiles share
        if (++count == 2500) break;
    }
    mine.program.frame(STEP);
    atMost("a tile that one sees", double(mallinfo2().uordblks - before) / count / 1024, "KB", 2);

    // Sand that falls from the surface onto the first row of tiles.
    for (int i = 0; i < 200; ++i)
        Level->drops->networkSpawn(
            {.type = "sand", .position = {(i % 40 - 20) * 14.0, -200.0 - i / 40 * 14}});
    mine.program.frame(STEP);
    double step = milliseconds(
                      [&] {
                          for (int i = 0; i < 100; ++i) mine.program.frame(STEP);
                      },
                      1) /
                  100;
    atMost("a step with 2,500 tiles and 200 moving drops", step, "ms", 2);
}
