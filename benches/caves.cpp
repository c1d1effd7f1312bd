// The cost of caves, and of a wider view in the mine.
#include "benches/Bench.h"
#include "content/caves/Cave.h"
#include "content/map/Map.h"
#include "content/map/generation/TileDataGenerator.h"
#include "content/map/tile/Tile.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Services.h"
#include "systems/data/Data.h"

BENCH(caves) {
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    program.log.listen([](Log::Level, std::string_view) {}, true);
    MapArchetype archetype = MapArchetype::load("regular-huge").value();
    archetype.ensureNoiseExists();
    TileDataGenerator generator;
    generator.init(archetype, 1, "team1");
    generator.generate();
    MapData grid = *generator.popTileData();
    // Border cells stay, even in the dug rows, and so do all cells above row 0.
    for (Vec2i cell : grid.getUsedBiomeCells()) // digs every fifth row, and a shaft that joins these rows
        if (cell.y >= 0 && (cell.y % 5 == 0 || cell.x == 0) && grid.getResourcev(cell) != TILE_BORDER)
            grid.clearResource(cell);
    auto map = program.root()->add(makeScene<Map>("content/map/Map"));
    Level->map = map;
    map->biomes = Map::generateBiomes();
    // `grid` is moved into the map here, so all digging has to be done before.
    map->setTileData(std::move(grid));
    map->init();
    map->revealInitialState();
    // These frames let the work of the opening pass before anything is timed.
    for (int i = 0; i < 30; ++i) program.frame(STEP);

    // The fastest of five runs of 200 frames, divided by 200. One call therefore moves the program
    // on by 1,000 frames.
    auto average = [&] {
        return milliseconds([&] {
                   for (int i = 0; i < 200; ++i) program.frame(STEP);
               }) /
               200;
    };
    // Measured in the same program and mine as the second average, so that the difference is the
    // cost of the caves alone.
    double before = average();
    int x = 12;
    for (auto scene : {"treecave/IronTreeCave", "scannercave/ScannerCave", "dronecave/DroneCave",
                       "portalcave/PortalCave"}) {
        // `x` grows before it is used, so the caves stand at columns 18, 24, 30 and 36. Each is
        // revealed by hand, since no player digs here.
        auto cave = makeScene<Cave>("content/caves/" + std::string(scene));
        cave->updateUsedTileCoords();
        map->addLandmark({x += 6, 11}, cave);
        cave->tileRevealed(cave->coord);
    }
    for (int i = 0; i < 30; ++i) program.frame(STEP);
    atMost("four caves", average() - before, "ms a step", 0.02);

    Data->apply("map.revealdistance", 1);
    double longest = 0;
    // Takes the maximum, since one slow picture would vanish in an average: 30 ms in one of 60
    // frames adds only 0.5 ms to the mean.
    for (int i = 0; i < 60; ++i)
        longest = std::max(longest, milliseconds(
                                        [&] {
                                            // The wider view is set inside the timed call, so the
                                            // cost of applying it counts as well. The two frames
                                            // before it run with distance 1.
                                            if (i == 2) Data->apply("map.revealdistance", 2);
                                            program.frame(STEP);
                                        },
                                        1));
    atMost("the scanner in a huge mine: the longest picture", longest, "ms", 20);
}
