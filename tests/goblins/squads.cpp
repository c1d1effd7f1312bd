// Ore that is half dug out by goblins, and a squad whose player has left.
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "game/loadout/Loadout.h"
#include "tests/Trip.h"
#include "tests/goblins/Colony.h"

// Checks two things that could go wrong around a squad's work: the state of ore in a saved map,
// and the end of a squad whose owner drops out. The first test writes a map to a record and reads
// it into a fresh Colony. The second has a client dig a hole and call a squad, then closes its
// session and counts goblins on the host.
TEST_CASE("ore that goblins have half dug out isn't whole again after a save") {
    const Rows MINE{"11111111111", "11111111111", "11111111111", "111.....111",
                    "111..T..111", "11111i11111", "11111111111"};
    Dict saved;
    {
        Colony colony(MINE);
        colony.on(0);
        Level->map->getTile({0, 5})->richness = 0.5; // as if goblins had dug out part of the ore
        saved = Level->map->serialize();
    }
    // A new mine with whole ore, so the 0.5 below can only come from the record.
    Colony colony(MINE);
    colony.on(0);
    Level->map->deserialize(saved);
    CHECK(Level->map->getTile({0, 5})->richness == 0.5);
}

TEST_CASE("a squad goes when its player leaves, also the goblins that were still to come") {
    Trip trip(1);
    trip.setOff([](Loadout& loadout) {
        for (auto& tarrow : loadout.tarrows) tarrow->tarrowId = "tarrow4";
    });
    trip.seconds(4);
    trip.openMine({-2, 0}, {5, 6});
    trip[0];
    for (auto [name, value] : {std::pair{".holesquad", 6}, {".holesquadduration", 60}, {".squadcount", 1}})
        Data->apply("player2.tarrow4", name, value);
    Vec2 place = Level->map->getTilePos({1, 4});
    // Moved on both machines, so that they agree on the place when the client asks for its hole.
    for (size_t machine : {0, 1}) trip[machine], Tarrows->getTarrow("player2")->teleport(place);
    trip.seconds(1);
    trip[1];
    Goblins::of("team1")->spawnHole("player2", place);
    trip.seconds(0.3);
    trip[1];
    auto hole = tree().first<GoblinBurrow>("goblin_holes");
    REQUIRE(hole);
    for (int i = 0; i < 6; ++i) hole->receivePunch();
    trip.seconds(6);
    trip[1];
    Goblins::of("team1")->networkTriggerSquad(Tarrows->getTarrow("player2"), hole);
    trip.seconds(1.2);
    trip[1];
    Network->closeSession("");
    size_t most = 0;
    for (int i = 0, gone = 0; i < 200; ++i) {
        trip.steps(6);
        trip[0];
        gone += !Tarrows->getTarrow("player2");
        // Counting starts in the sixth round without the player, which leaves the host time to
        // clear up. If the player never left, the maximum would stay 0 and fail the check.
        if (gone > 5) most = std::max(most, Goblins::of("team1")->all().size());
    }
    CHECK(most == 2); // only the two goblins of the host's player are left
}
