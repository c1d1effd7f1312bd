// The places of caves in new mines.
#include "content/map/Map.h"
#include "content/map/generation/TileDataGenerator.h"
#include "systems/Const.h"
#include "systems/data/Content.h"
#include "tests/level/Night.h"

namespace {
// The caves in a new mine for a relic hunt, with another seed at each call.
Placements placesIn(const std::string& size) {
    LevelStartData data;
    data.loadout = Loadout::default_();
    data.loadout->loadTarrows();
    data.loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, size);
    // The same seed goes to the level and to the generator, and has to be set before the level
    // start is prepared.
    Level->levelSeed = int64_t(Program::current->random.whole());
    GameWorld->prepareLevelStart(data);
    TileDataGenerator generator;
    data.mapArchetype->ensureNoiseExists();
    generator.init(*data.mapArchetype, int(Level->levelSeed), "team1");
    generator.generate();
    // Ends the test here if generation failed, before the tile data is taken out of the generator.
    REQUIRE(generator.finishedSuccessful);
    auto grid = generator.popTileData();
    Map::generateChamberPlacements(*grid);
    return Map::generateCaves(*grid, Map::generateBiomes());
}
} // namespace

TEST_CASE("the larger the mine the more caves it has, each in a place of its own") {
    Night night;
    for (auto [size, count] : {std::pair{"regular-small", 2}, {"regular-medium", 3}, {"regular-large", 4}})
        for (int i = 0; i < 5; ++i) {
            CAPTURE(size);
            // The placements are keyed by the kind of cave, so their size counts different kinds.
            CHECK(placesIn(size).size() == size_t(count));
        }
}

TEST_CASE("a small mine may hold any kind of cave") {
    // Two caves in each small mine make 200 finds over 100 mines. The bar of 6 for each kind
    // leaves room for chance, as the seeds differ.
    constexpr int MINES = 100, LEAST_FOUND = 6;
    Night night;
    std::map<std::string, int> found;
    for (int i = 0; i < MINES; ++i)
        for (auto& [id, places] : placesIn("regular-small")) ++found[id];
    for (auto& [id, scene] : content::CAVE_SCENES) {
        CAPTURE(id);
        // A kind that was never found gets a count of 0 here and fails the check under its
        // captured name.
        CHECK(found[std::string(id)] >= LEAST_FOUND);
    }
}

TEST_CASE("each season brings its own cave into new mines") {
    Night night;
    // Just one season is on at a time: each is switched off as the next begins.
    GameWorld->isLunarNewYear = true;
    CHECK(placesIn("regular-small").contains("lunar"));
    GameWorld->isLunarNewYear = false, GameWorld->isHalloween = true;
    CHECK(placesIn("regular-small").contains("halloween"));
    GameWorld->isHalloween = false, GameWorld->isAprilFools = true;
    CHECK(placesIn("regular-small").contains("vovideded"));
}
