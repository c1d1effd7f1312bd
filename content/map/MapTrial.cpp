/*
 * Generates a mine from an archetype and a seed, sets up the child node "Map" with it and then
 * lets mouse clicks damage its tiles. Chambers, biomes and caves are worked out from the grid
 * before the map is initialized, and the caves need the biomes first. After the first reveal,
 * onReady can also dig tunnels.
 */
#include "content/map/MapTrial.h"
#include "content/map/Map.h"
#include "content/map/generation/TileDataGenerator.h"
#include "content/map/tile/Tile.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"

REGISTER(MapTrial, c) {
    c.field("archetype", &MapTrial::archetype)
        .field("seed", &MapTrial::seed)
        .field("digsShafts", &MapTrial::digsShafts);
}

void MapTrial::onReady() {
    Level->levelSeed = seed;
    GameWorld->prepareCleanData();
    MapArchetype plan = MapArchetype::load(archetype).value();
    plan.ensureNoiseExists();
    plan.gadgets = 3;
    plan.powercores = 1;
    TileDataGenerator generator;
    generator.init(plan, seed, "team1");
    generator.generate();

    map = child<Map>("Map");
    Level->map = map;
    MapData grid = *generator.popTileData();
    map->chamberPlacements = Map::generateChamberPlacements(grid);
    map->biomes = Map::generateBiomes();
    map->cavePlacements = Map::generateCaves(grid, map->biomes);
    map->setTileData(grid);
    map->init();
    map->addCaves();
    map->revealInitialState();
    // Connected before the return below, so clicks work without tunnels too.
    input().unhandled.connect(this, &MapTrial::onInput);
    if (!digsShafts) return;
    // Nine cells down from (0, 0) to (0, 8), then seven right to (6, 4) and eight left to (-7, 8).
    // `dig` passes over cells without a tile.
    dig({0, 0}, {0, 1}, 9);
    dig({0, 4}, {1, 0}, 7);
    dig({0, 8}, {-1, 0}, 8);
    for (Vec2i cell : {Vec2i(3, 5), Vec2i(-4, 7), Vec2i(-5, 9)})
        if (Tile* tile = map->getTile(cell)) tile->hit({-1, 0}, tile->maxHealth * 0.6);
}

void MapTrial::dig(Vec2i from, Vec2i way, int length) {
    for (int i = 0; i < length; ++i)
        if (Tile* tile = map->getTile(from + way * i)) tile->remoteHit(Vec2(way), tile->health, "team1");
}

void MapTrial::onInput(InputEvent& event) {
    if (event.kind != InputEvent::Kind::MouseButton || !event.pressed) return;
    Vec2 place = View::main().toWorld(event.position);
    if (Tile* tile = map->getTile(map->getTileCoord(place))) tile->hit(Vec2::DOWN, 5, "team1");
}
