// The chambers and caves of new mines, and their places.
#include "content/caves/Cave.h"
#include "content/map/generation/TileDataGenerator.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "tests/Game.h"
#include <set>

namespace {
// The cells of a chamber, counted from its place.
const std::map<std::string, std::vector<Vec2i>> COVERS{
    {"3", {{0, 0}, {0, 1}, {1, 1}, {0, 2}, {1, 2}}},
    {"4", {{1, 0}, {2, 0}, {0, 1}, {1, 1}, {2, 1}, {3, 1}, {0, 2}, {1, 2}, {2, 2}, {3, 2}, {1, 3}, {2, 3}}},
    {"6", {{0, 0}}},
    {"7", {{0, 0}, {0, 1}, {1, 1}, {0, 2}, {1, 2}}}};

// Layers one below the other, each with a piece of iron.
MapData layeredGrid(int layers, int width = 30) {
    MapData grid;
    for (int y = 0; y < layers * 10; ++y)
        for (int x = -width; x <= width; ++x) {
            // Ten rows make a layer, so y = 25 lies in biome 2. The iron sits in the middle of the
            // top row of each layer.
            grid.setBiomev({x, y}, y / 10);
            grid.setHardnessv({x, y}, HARDNESS_SOFT);
            grid.setResourcev({x, y}, x == 0 && y % 10 == 0 ? TILE_IRON : TILE_DIRT_START);
        }
    return grid;
}
std::string cave(std::string_view fields) {
    // `fields` are lines of YAML that go between the class and the children. The size of the
    // picture stands for the size of the cave, which the test below expects to take 3 by 2 cells.
    return "class: Cave\n" + std::string(fields) +
           "\nchildren: { Sprites: { class: ColourRect, size: [50, 30] } }\n";
}
} // namespace

TEST_CASE("every mine holds the chambers that its archetype promises, each in its own cells") {
    tests::Game game;
    makeServices(game);
    MapArchetype plan = MapArchetype::load("regular-medium").value();
    // The generator reads the noise of the plan, so the noise must exist before init().
    plan.ensureNoiseExists();
    // These two counts are set here and don't depend on the file of the archetype.
    plan.gadgets = 3;
    plan.powercores = 1;
    int failed = 0;
    for (int seed = 1; seed <= 200; ++seed) {
        CAPTURE(seed);
        TileDataGenerator generator;
        generator.init(plan, seed, "team1");
        generator.generate();
        if (!generator.finishedSuccessful) { // the landing tries another seed then
            // A failed seed is counted instead of ending the test, so the remaining seeds still
            // run. The check at the end then wants none to have failed.
            ++failed;
            continue;
        }
        MapData grid = *generator.popTileData();
        // The call also marks the cells of the chambers in the grid, which is why the grid is
        // examined after it.
        Placements places = Map::generateChamberPlacements(grid);
        CHECK(places["3"].size() == 3);
        CHECK(places["4"].size() == 1);
        CHECK(places["6"].size() == 2);
        CHECK(places["7"].size() == 1);
        std::set<Vec2i> taken;
        // `cells` counts every covered cell and `taken` the different ones, so they are equal if
        // no two chambers overlap. With the sizes above that makes 3 * 5 + 12 + 2 * 1 + 5 = 34
        // cells.
        size_t cells = 0;
        for (auto& [key, cover] : COVERS)
            for (Vec2i corner : places[key])
                for (Vec2i cell : cover) {
                    CHECK(grid.getResourcev(corner + cell) == TILE_DIRT_MARK_BLOCKED_FOR_CHAMBER);
                    taken.insert(corner + cell);
                    ++cells;
                }
        CHECK(taken.size() == cells);
        // The grid must not hold marked cells beyond those of the chambers, or some would be
        // blocked for nothing.
        CHECK(grid.getResourceCellsById(TILE_DIRT_MARK_BLOCKED_FOR_CHAMBER).size() == cells);
    }
    CHECK(failed == 0);
}

TEST_CASE("the first layer is grey, and three layers in a row all differ") {
    tests::Game game;
    makeServices(game);
    // The loop counts with the level's own seed, because generateBiomes() takes no seed and reads
    // it from there.
    for (Level->levelSeed = 0; Level->levelSeed < 100; ++Level->levelSeed) {
        auto names = Map::generateBiomes();
        CHECK(names[0] == "grey");
        CHECK(names.size() >= 30);
        // Comparing with the two layers before is enough: if it holds for each i, three in a row
        // differ. The inner brackets are needed because CHECK can't take a bare &&.
        for (size_t i = 2; i < 12; ++i) CHECK((names[i] != names[i - 1] && names[i] != names[i - 2]));
    }
    GameWorld->useCustomCaveOrder = true; // an order without any known cave counts as empty
    // An unknown name must lead to the usual order, not to an empty list.
    GameWorld->customCaveOrder = {"no such cave"};
    CHECK(Map::generateBiomes()[0] == "grey");
}

TEST_CASE("caves lie in their layers, away from the middle, as often as they may") {
    tests::Game game(
        1, projectWith("caves",
                       {{"content/caves/bombcave/BombCave.yaml", cave("minLayer: 0\nmaxCount: 2")},
                        {"content/caves/watercave/WaterCave.yaml", cave("biome: red\nmaxCount: 9")},
                        {"content/caves/scannercave/ScannerCave.yaml", cave("minRelativeDepth: 0.5")}}));
    makeServices(game);
    MapData grid = layeredGrid(6);
    // One name for each of the six layers. Red is found in layers 1, 3 and 5, and the water cave
    // may lie in those alone.
    std::vector<std::string> biomes{"grey", "red", "blue", "red", "blue", "red"};
    Data->apply("world.max_caves_per_biome", 2);
    Data->apply("world.allowed_caves", List{"bomb", "water", "scanner"});
    Placements places = Map::generateCaves(grid, biomes);
    // The bomb cave reaches its maxCount of 2. The scanner cave names no count and gets one place.
    CHECK(places["bomb"].size() == 2);
    CHECK(places["scanner"].size() == 1);
    // Half the depth of six layers is layer 3, so nothing above that will do.
    CHECK(grid.getBiomev(places["scanner"].at(0)) >= 3);
    CHECK(!places["water"].empty());
    std::set<Vec2i> taken;
    for (auto& [id, corners] : places)
        for (Vec2i corner : corners) {
            if (id == "water") CHECK(biomes[size_t(grid.getBiomev(corner))] == "red");
            CHECK(std::abs(corner.x) >= 10);
            // i runs through the 3 by 2 cells of the cave row by row: 2 gives the offset (2, 0)
            // and 3 gives (0, 1).
            for (int i = 0; i < 6; ++i) {
                Vec2i cell = corner + Vec2i(i % 3, i / 3);
                CHECK(grid.getResourcev(cell) == TILE_EMPTY);
                // insert() tells whether the cell was new, so caves of different kinds may not
                // overlap either.
                CHECK(taken.insert(cell).second);
            }
        }

    // Caves in the mine stay hidden until one of their cells is found. Caves without a scene are left out.
    GameWorld->prepareCleanData();
    auto map = makeScene<Map>("content/map/Map");
    game.root()->add(map);
    map->biomes = biomes;
    // The places are written by hand, so the checks below know where the cave lies. The second id
    // has no scene and must cost a line in the log, not the whole mine.
    map->cavePlacements = {{"bomb", {{-30, 0}}}, {"hoard", {{5, 5}}}};
    grid.clearResource({0, 0});
    map->setTileData(grid);
    map->init();
    std::vector<std::string> lines;
    game.log.listen([&](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);
    map->addCaves();
    REQUIRE(lines.size() == 1);
    CHECK(lines[0].starts_with("Could not find scene for caveId hoard"));
    auto bomb = map->descendant<Cave>("Cave*");
    REQUIRE(bomb);
    // With cells 24 wide, cell -30 has its middle at -720. Another 12 to the left gives -732, so
    // the cave is placed by the upper left corner of its first cell.
    CHECK(bomb->position() == Vec2(-732, -12));
    CHECK(!bomb->isVisible());
    // From the corner (-30, 0), the cell (-28, 1) is the last one of the cave.
    CHECK(map->isLandmarkTile({-28, 1}));
    // One to the left of the cave and one below it, so the wall includes the diagonal corners.
    CHECK(map->getTileData().getResource(-31, 2) == TILE_BORDER); // the rock around the cave can't be dug
    // A cell in the middle of the cave is enough to show the cave as a whole.
    map->revealTile({-29, 1});
    CHECK(bomb->isVisible());
}

TEST_CASE("Christmas mines hold a skin or a pet that is still locked, and Halloween mines sand with eyes") {
    tests::Game game;
    makeServices(game);
    Level->loadout = Loadout::default_();
    Level->loadout->tarrows = {Loadout::createDefaultTarrow()};
    // Each call starts with a fresh grid, since placing chambers writes into it and would disturb
    // the next call.
    auto places = [] {
        MapData grid = layeredGrid(8);
        grid.setResourcev({4, 4}, TILE_SAND);
        return Map::generateChamberPlacements(grid);
    };
    GameWorld->isChristmas = true;
    // The default tarrow gets the pet, and tarrow2 below gets the skin in its place.
    CHECK(places()["pet7"].size() == 1);
    CHECK(!places().contains("skin3"));
    Level->loadout->tarrow()->tarrowId = "tarrow2";
    CHECK(places()["skin3"].size() == 1);
    CHECK(!places().contains("pet7"));
    // With both unlocked there is nothing left to give, so the last two checks expect neither.
    GameWorld->unlockedSkins["tarrow2"] = {"skin3"};
    GameWorld->unlockedPets = {"pet7"};
    GameWorld->isChristmas = false, GameWorld->isHalloween = true;
    // The eyes go to the one cell of sand, so the place is known exactly.
    CHECK(places()["followeye"] == std::vector{Vec2i(4, 4)});
    GameWorld->isChristmas = true;
    CHECK(!places().contains("skin3"));
    CHECK(!places().contains("pet7"));
}
