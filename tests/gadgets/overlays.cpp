// What covers tiles: roots, mycelium with its mushrooms, and worms.
#include "content/gadgets/extractor/WormOverlay.h"
#include "content/gadgets/mushroomfarm/MyzelOverlay.h"
#include "content/map/tile/Tiles.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "tests/gadgets/Quarry.h"
#include "tests/hunt/Hunt.h"

namespace {
// Fetches the tile anew before each hit, so a tile that has just been removed ends the loop and
// isn't touched again. A cell that is already empty gives 0, and a tile that never breaks would
// keep the loop going forever. The three steps let a hit take effect before the next look.
int hitsToBreak(Quarry& quarry, Vec2i cell) {
    int hits = 0;
    for (; Tile* tile = Level->map->getTile(cell); ++hits) {
        tile->hit({0, 1}, 1000, "team1");
        quarry.steps(3);
    }
    return hits;
}
} // namespace

TEST_CASE("a root makes a tile take ten hits, mycelium seven") {
    Quarry quarry;
    Level->map->getTile({1, 3})->setTileOverlay(std::string(TILE_OVERLAY_ROOTS), "team1", 3);
    Level->map->tilesNode->networkInfectTile({1, 5}, "team1", 3);
    quarry.steps(2);
    // Each hit carries 1000 damage, so a count of 10 means that the overlay, not the rock's
    // health, decides how long the tile lasts.
    CHECK(hitsToBreak(quarry, {1, 3}) == 10);
    CHECK(hitsToBreak(quarry, {1, 5}) == 7);
}

TEST_CASE("mushrooms grow only into open cells, and each makes its eater stronger") {
    Quarry quarry;
    // Hands out a pointer to the overlay that now sits on the tile. The steps in between give the
    // infection time to arrive there.
    auto infect = [&](Vec2i cell) {
        Level->map->tilesNode->networkInfectTile(cell, "team1", 3);
        quarry.steps(2);
        return as<MyzelOverlay>(Level->map->getTile(cell)->getTileOverlay());
    };
    Data->apply("team1.mushroomfarm.speedbuff", 0.5), Data->apply("team1.mushroomfarm.speedbuffduration", 20);
    Data->apply("team1.mushroomfarm.drillbuff", 0.3), Data->apply("team1.mushroomfarm.drillbuffduration", 10);
    Level->map->networkRevealTile({5, 5}); // a cell inside the rock
    MyzelOverlay *open = infect({1, 5}), *closed = infect({5, 5}), *second = infect({-1, 9});
    quarry.seconds(3);
    CHECK(open->hasMushroom);
    // The cell is at x = 1 and the open shaft at x = 0, so the mushroom has to point left.
    CHECK(open->direction == Vec2i::LEFT);
    CHECK_FALSE(closed->hasMushroom);

    Tarrow* tarrow = Tarrows->first();
    auto buff = [&](const char* name) { return Data->ofOr(tarrow->playerId, name, 0).real(); };
    CHECK(open->useHit(tarrow));
    CHECK_FALSE(open->hasMushroom);
    CHECK_FALSE(open->useHit(tarrow));
    CHECK(buff(".tarrow.speedbuff") == 0.5);
    CHECK(buff(".tarrow.highbuff") == 1);
    CHECK(second->useHit(tarrow));
    quarry.steps(2);
    // A second mushroom doesn't add to the speed, which stays at 0.5, but it does raise highbuff
    // from 1 to 2.
    CHECK(buff(".tarrow.speedbuff") == 0.5);
    CHECK(buff(".tarrow.highbuff") == 2);
    // Outlasts the longer of the two durations, 20 seconds. The count must then drop from 2
    // straight to 0, not one by one.
    quarry.seconds(21);
    CHECK(buff(".tarrow.speedbuff") == 0);
    CHECK(buff(".tarrow.highbuff") == 0);
}

TEST_CASE("a player who joins sees the same worms on the same ore, also deep in the rock") {
    Quarry quarry(Quarry::field({{{5, 5}, TILE_IRON}, {{1, 2}, TILE_IRON}}));
    for (Vec2i cell : {Vec2i(5, 5), Vec2i(1, 2)})
        Level->map->tilesNode->networkInfestWithWorms(cell, "team1", 77);
    quarry.steps(3);
    // Plays the worms in one of the two cells only, so that the comparison of `playing` covers
    // both cases.
    Level->map->tilesNode->networkPlayTileOverlay({1, 2});
    Level->map->tilesNode->networkChangeTileType({1, 2}, TILE_DIRT_START);

    auto late = makeScene<Map>("content/map/Map");
    tree().root()->add(late);
    late->biomes = Level->map->biomes;
    MapData grid = Level->map->getTileData();
    grid.setResourcev({1, 2}, TILE_IRON); // the newcomer got the mine before this cell changed
    late->setTileData(grid);
    late->init();
    late->revealInitialState();
    // The same state is applied twice, so a second pass must not add worms again or change their
    // order.
    for (int times : {1, 2}) { // while the newcomer joins, and again afterwards
        CAPTURE(times);
        late->setTileStateData(Level->map->getTileStateData());
        quarry.steps(2);
        for (Vec2i cell : {Vec2i(5, 5), Vec2i(1, 2)}) {
            Tile *own = Level->map->getTile(cell), *copy = late->getTile(cell);
            REQUIRE(copy);
            CHECK(copy->type == own->type);
            CHECK(late->isShown(cell) == Level->map->isShown(cell));
            auto worms = as<WormOverlay>(own->getTileOverlay()),
                 same = as<WormOverlay>(copy->getTileOverlay());
            REQUIRE(same);
            CHECK(same->teamId == "team1");
            CHECK(same->playing == worms->playing);
            // Must hold before the loop, which uses one index for both lists of children.
            REQUIRE(same->children().size() == worms->children().size());
            for (size_t i = 0; i < same->children().size(); ++i)
                CHECK(same->children()[i]->name() == worms->children()[i]->name());
        }
    }
}

TEST_CASE("a spore that takes root as soon as it appears is heard on all machines") {
    Hunt hunt(1);
    hunt[0];
    auto spore = Level->drops->networkSpawn({.type = "spore", .position = {0, 20}, .team = "team1"});
    // A drop pointer belongs to one machine. The UID is what finds the same drop on the other.
    int uid = spore->UID;
    // No step has run since the spawn, so the event follows it at once.
    spore->dropEvent(Bytes());
    hunt.steps(5);
    for (size_t machine : {0, 1}) {
        hunt[machine];
        REQUIRE(Level->drops->getDrop(uid));
        // a spore that takes root hands its sound to its parent, so that the sound outlives it
        CHECK_FALSE(Level->drops->getDrop(uid)->child("InfectSound"));
    }
}
