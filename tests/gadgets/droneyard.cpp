// The drone yard: what its drones fetch by day, and how they fight at night.
#include "content/gadgets/droneyard/DroneYard.h"
#include "content/caves/dronecave/DroneCave.h"
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/gadgets/droneyard/BattleDrone.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/gadgets/droneyard/ParasiteDrone.h"
#include "content/gadgets/droneyard/Vavidudi.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "tests/caves/Hollow.h"
#include "tests/hunt/Hunt.h"
#include "tests/modes/Arena.h"
#include "tests/monsters/Battle.h"

namespace {
// Looks in team1's Kolv on the current machine, so tests with several machines choose one first.
// Nothing is cached, because a dispatcher can be replaced, as happens when a save is loaded.
DroneYard* yard() { return Level->getKolv("team1")->descendant<DroneYard>("DroneYard*"); }
DroneDispatcher* dispatcher() { return yard()->child<DroneDispatcher>(); }
// Keys for of and set start with a dot, as the team is put in front of them. A key that isn't
// there reads as 0.
double of(std::string_view key) { return Data->ofOr("team1", key, 0).real(); }
void set(std::string_view key, const Value& value) { Data->apply("team1", key, value); }
// Parasite drones belong to this group as well, so they are counted too.
size_t inTheAir() { return tree().group("team1-battle_drones").size(); }

void takeYardAlong(LevelStartData& data) {
    data.loadout->kolvs[0]->primaryGadgetId = "droneyard";
    data.tileData = smallMine();
    data.tileData->setHardnessv({0, -1}, HARDNESS_SOFT);
    // Empties twelve cells, rows -1 to 10, which makes the shaft that the drones fly in. Row 11 is
    // the first one below it, on which the test with the hollow relies.
    for (int y = -1; y < 11; ++y) data.tileData->setResourcev({0, y}, TILE_EMPTY);
}

const Arena::Kind DUEL{
    "versus", {{"versus-wincondition", "deathmatch"}}, 2, 2, "", "tarrow1", [](LevelStartData& data) {
        data.loadout->kolvs[0]->primaryGadgetId = "droneyard";
    }};

struct Yard : Night {
    Yard() {
        // Has to be set before start, as it changes the data from which the level is built.
        spoil = takeYardAlong;
        start();
        seconds(4);
        REQUIRE(yard());
        set(".kolv.maxhealth", 1e6), set(".kolv.health", 1e6);
    }
    static Carryable* lay(Vec2i cell, const char* type = "iron") {
        return Level->drops->networkSpawn({.type = type, .position = Level->map->getTilePos(cell)});
    }
    // Keeps a wave going for `time` seconds. The flag is written again before every step, so that
    // it holds even where no monster is there to keep the wave up. A time of 0 runs no step.
    void night(double time) {
        for (int step = 0; step < time / STEP; ++step) {
            set(".monsters.wavepresent", true);
            steps(1);
        }
    }
};
} // namespace

TEST_CASE("one drone brings home ten lumps from ten rows down in four minutes, three drones in two") {
    for (int drones : {1, 3}) {
        Yard mine;
        set(".droneyard.transportdronecount", drones);
        // The lumps lie in rows 9, 8, 7, 9 and so on. The one with i == 4 is water, in row 8,
        // which leaves nine of iron.
        for (int i = 0; i < 10; ++i) Yard::lay({0, 9 - i % 3}, i == 4 ? "water" : "iron");
        int time = 0;
        for (; time < 240 && of(".inventory.iron") + of(".inventory.water") < 10; ++time) mine.seconds(1);
        MESSAGE(drones << " drones: " << time << " s");
        // A loop that runs out leaves `time` at 240, so the check also fails when some of the ten
        // lumps haven't come home.
        CHECK(time < (drones == 1 ? 240 : 120));
        CHECK(of(".inventory.iron") == 9);
        CHECK(of(".inventory.totaliron") == 9);
        CHECK(of(".inventory.totalwater") == 1);
        CHECK(Data->ofOr("inventory.floatingiron", 0).real() == 0);
        CHECK(Level->drops->getAllDrops().empty());
    }
}

TEST_CASE("drones leave ore that a player tows, and don't wait for ore that they can't reach") {
    Yard mine;
    // The first lump lies in the open shaft. The second is in the column beside it, where no drone
    // can get, and is frozen so that it stays there.
    Carryable *towed = Yard::lay({0, 4}), *shutIn = Yard::lay({1, 5});
    shutIn->setFrozen(true);
    Tarrows->getTarrow("player1")->teleport(Level->map->getTilePos({0, 3}));
    mine.steps(2);
    Level->drops->networkPickup(towed, "player1");
    mine.seconds(3);
    REQUIRE(towed->isCarried());
    auto drone = dispatcher()->getOwnDrones().at(0);
    CHECK(drone->errand.state == Errand::WAIT);
    // A lump in the open shaft. If the drone goes for it, it was waiting for want of a target and
    // wasn't stuck on one of the others.
    Yard::lay({0, 10});
    mine.seconds(2);
    CHECK(drone->errand.state == Errand::PICKUP);
}

TEST_CASE("a lump under the other team's Kolv keeps no drone busy") {
    Arena arena(DUEL);
    constexpr double BELOW_THE_CELLAR = 45;
    double theirs = Level->getKolv("team2")->globalPosition().x;
    auto lump = Level->drops->networkSpawn({.type = "iron", .position = {theirs, BELOW_THE_CELLAR}});
    lump->setFrozen(true);
    for (int second = 0; second < 5; ++second) {
        arena.seconds(1);
        // Makes machine 0 the current one again after the steps, since dispatcher() reads the
        // globals of whichever machine is current.
        arena[0];
        CHECK(dispatcher()->getOwnDrones().at(0)->errand.state == Errand::WAIT);
    }
}

TEST_CASE("no drone hovers or hums over the ruin of its Kolv") {
    Arena arena(DUEL);
    set(".droneyard.battledronecount", 2), set(".droneyard.battleability", 1);
    Monsters::of("team1")->networkSpawnMonster("walker", "left");
    // Waits up to 100 times 0.2, or 20 seconds, for both drones. Each round renews the wave first
    // and returns to machine 0 last, where inTheAir has to count.
    for (int patience = 100; patience > 0 && inTheAir() < 2; --patience)
        set(".monsters.wavepresent", true), arena.seconds(0.2), arena[0];
    REQUIRE(inTheAir() == 2);
    set(".kolv.health", 0);
    arena.seconds(1);
    arena[0];
    CHECK(Level->getKolv("team1")->collapsed);
    for (auto group : {"team1-battle_drones", "team1-transport_drones"})
        for (Node* drone : tree().group(group)) {
            // The drones stay in their groups after the collapse, so they have to be hidden and at
            // rest rather than gone.
            CHECK_FALSE(drone->as2D()->isVisible());
            CHECK(drone->isResting());
        }
}

TEST_CASE("a drone that has fetched an empty pack waits for its next errand") {
    Yard mine;
    auto pack = Level->drops->networkSpawn(
        {.type = "pack", .position = Level->map->getTilePos({0, 9}), .data = PackedDrop::Contents{}.bytes()});
    REQUIRE(pack);
    int uid = pack->UID;
    // Asks by UID, because the pack is freed when it has been brought in and its pointer is then
    // no longer valid.
    for (int patience = 60; patience > 0 && Level->drops->getDrop(uid); --patience) mine.seconds(1);
    CHECK(!Level->drops->getDrop(uid));
    mine.seconds(2);
    CHECK(dispatcher()->getOwnDrones().at(0)->errand.state == Errand::WAIT);
}

TEST_CASE("drones bring in what lies in the Kolv's shaft before anybody has dug") {
    // Doesn't use Yard, whose shaft is already dug. Here the mine keeps its top closed, and the
    // drones have just the Kolv's own shaft to fly in.
    Night hall;
    hall.spoil = [](LevelStartData& data) {
        data.loadout->kolvs[0]->primaryGadgetId = "droneyard";
        data.tileData = smallMine();
    };
    hall.start();
    hall.seconds(4);
    Level->drops->networkSpawn({.type = "water", .position = {0, 20}});
    hall.seconds(20);
    CHECK(of(".inventory.water") == 1);
}

TEST_CASE("a yard has as many drones as were bought, and a removed one puts down its load") {
    Yard mine;
    set(".droneyard.transportdronecount", 2), set(".droneyard.transportdronecount", 3);
    // The count was written twice without a step in between, first 2 and then 3. The yard must end
    // up with the last value, not with a drone for each change.
    mine.steps(3);
    auto own = dispatcher()->getOwnDrones();
    REQUIRE(own.size() == 3);
    Errand loaded = own[2]->now();
    loaded.cargo = {"water"}, loaded.state = Errand::RETRIEVE;
    own[2]->take(loaded);
    double total = Data->ofOr("inventory.totalwater", 0).real();
    set(".droneyard.transportdronecount", 2);
    mine.steps(3);
    // The drone that came last is the one to go, and the other two must be the same objects as
    // before. Its water turns up as a drop, and the total doesn't count it as delivered.
    CHECK(dispatcher()->getOwnDrones() == std::vector{own[0], own[1]});
    CHECK(Level->drops->getAllDrops().size() == 1);
    CHECK(Data->ofOr("inventory.totalwater", 0).real() == total);
}

TEST_CASE("a drone from a save brings its load home, or waits for an errand if it has none") {
    Yard mine;
    Errand errand = dispatcher()->getOwnDrones().at(0)->now();
    errand.cargo = {"iron"}, errand.state = Errand::RETRIEVE,
    errand.position = Level->map->getTilePos({0, 6});
    dispatcher()->getOwnDrones()[0]->take(errand);
    Dict saved = yard()->serialize();
    // Takes the dispatcher away with its drone, so the drone checked below can have come from
    // nowhere but the save.
    dispatcher()->remove();
    yard()->deserialize(saved);
    REQUIRE(dispatcher()->getOwnDrones().size() == 1);
    // A drone saved on its way home has its load but no path yet, so it comes back waiting for
    // one.
    CHECK(dispatcher()->getOwnDrones()[0]->errand.state == Errand::WAIT_FOR_PATH_HOME);
    mine.seconds(20);
    CHECK(of(".inventory.iron") == 1);

    // Without cargo there is nothing to bring home, so a saved PICKUP becomes WAIT and the drone
    // gets a new errand.
    errand.cargo = {}, errand.state = Errand::PICKUP;
    Errand restored;
    restored.deserialize(errand.serialize());
    CHECK(restored.state == Errand::WAIT);
}

TEST_CASE("a drone that stopped in the rock gets out, though there is a hollow on the other side") {
    for (bool isFound : {false, true}) {
        CAPTURE(isFound);
        Yard mine;
        // The shaft ends in row 10, so the drone is stuck in row 11 between the shaft and a closed
        // hollow in row 12. Only the way up leads home, and a hollow that has been revealed
        // mustn't lure it down.
        constexpr Vec2i ROCK_BELOW_SHAFT{0, 11}, HOLLOW{0, 12};
        Level->map->getTileData().clearResource(HOLLOW);
        if (isFound) Level->map->networkRevealTile(HOLLOW);
        dispatcher()->getOwnDrones().at(0)->setPosition(Level->map->getTilePos(ROCK_BELOW_SHAFT));
        Yard::lay({0, 10});
        mine.seconds(20);
        CHECK(of(".inventory.iron") == 1);
    }
}

TEST_CASE("the drone from a cave starts fast, then slows down, and gets faster with each delivery") {
    Game game;
    auto drone = makeScene<Vavidudi>("content/gadgets/droneyard/Vavidudi");
    CHECK(drone->errand.baseSpeed == 80);
    // The values fit 45 plus 2 for each delivery, up to 240: one gives 47, ten give 65, and 98
    // would give 241 and is held at 240.
    for (auto [deliveries, speed] : {std::pair{1, 47}, {10, 65}, {98, 240}, {200, 240}})
        CHECK(drone->speedAfter(deliveries) == speed);
    // The drone was never added to a tree that would free it, so the test does.
    drone->free();
}

TEST_CASE("an overcharge adds two battle drones to four, unless all four are out already") {
    // At 0 there is no overcharge, which leaves the plain four. At 5 seconds some drones are still
    // to come, so half of four are added and six fly. At 20 all four are out, and the overcharge
    // adds none.
    for (double overchargedAt : {0.0, 5.0, 20.0}) {
        CAPTURE(overchargedAt);
        Yard hill;
        set(".droneyard.battledronecount", 4), set(".droneyard.battleability", 1);
        set(".droneyard.overchargebattledronecount", 0.5), set(".inventory.water", 3);
        hill.night(overchargedAt);
        if (overchargedAt > 0) yard()->overchargeForAll();
        hill.night(30 - overchargedAt);
        CHECK(inTheAir() == (overchargedAt == 5 ? 6 : 4));
        set(".monsters.wavepresent", false);
        hill.seconds(12);
        CHECK(inTheAir() == 0);
        CHECK(of(".droneyard.overcharged") == 0);
    }
}

TEST_CASE("battle drones shoot at monsters nearby, and go home when their shots are spent") {
    Yard hill;
    set(".droneyard.battledronecount", 4), set(".droneyard.battledronespawntime", 1);
    set(".droneyard.battleability", 1);
    hill.night(8);
    CHECK(inTheAir() == 4);
    auto monsters = Monsters::of("team1");
    for (int i = 0; i < 3; ++i)
        for (auto side : {"left", "right"}) monsters->networkSpawnMonster("walker", side);
    hill.night(40);
    double harm = GameWorld->trackedDamageDealtByTeamId["team1"]["droneyardbattlegrid"];
    MESSAGE("harm " << harm << ", in the air " << inTheAir());
    CHECK(harm >= 60);
    CHECK(inTheAir() < 4);
}

TEST_CASE("a monster with a parasite drone takes more damage from each hit until the drone leaves") {
    Yard hill;
    set(".droneyard.battledronecount", 1), set(".droneyard.battleability", 2);
    set(".droneyard.battleabilityuses", 1);
    Monsters::of("team1")->networkSpawnMonster("mucker", "left");
    hill.night(3);
    Monster* mucker = tree().first<Monster>("team1-monster");
    REQUIRE(mucker);
    // Health lost to one hit of 10. The two steps pass as night, so that measuring doesn't end the
    // wave.
    auto loss = [&] {
        double before = mucker->currentHealth;
        mucker->hit("laser", 10, 0);
        hill.night(2 * STEP);
        return before - mucker->currentHealth;
    };
    CHECK(loss() == doctest::Approx(10));
    CHECK(yard()->executeBattle1());
    CHECK_FALSE(yard()->executeBattle1());
    hill.night(8);
    auto parasite = tree().first<ParasiteDrone>("team1-battle_drones");
    REQUIRE(parasite);
    CHECK(parasite->targetReached);
    CHECK(loss() == doctest::Approx(14));
    // A reference, because the loop below watches the number grow. The lookup itself makes an
    // entry of 0 if this monster has done no damage so far.
    double& harm = GameWorld->trackedDamageReceivedByTeamId["team1"]["mucker"];
    for (int patience = 90; patience > 0 && harm == 0; --patience) hill.night(1);
    // a parasite doesn't change the strength of the monster's blows
    CHECK(harm == Data->real("mucker.damage"));
    parasite->returnToOrigin();
    CHECK(loss() == doctest::Approx(10));
}

TEST_CASE("all machines see the same drones, also one that joins while they are at work") {
    Hunt hunt(1, withMeeting(), takeYardAlong, 4);
    hunt.road->weather = {.delay = 0.1, .loss = 0.05};
    hunt[0];
    set(".droneyard.transportdronecount", 3);
    for (int i = 0; i < 4; ++i)
        Level->drops->networkSpawn({.type = "iron", .position = Level->map->getTilePos({0, 9 - i})});
    // Machine 0 comes first and fills both lists, and the others are then held against them by
    // index. The drones must therefore stand in the same order everywhere. UIDs must match
    // exactly, while places may lag behind.
    auto compare = [&] {
        std::vector<Errand> told;
        std::vector<Vec2> places;
        for (size_t machine = 0; machine < hunt.size(); ++machine) {
            hunt[machine];
            CAPTURE(machine);
            auto own = dispatcher()->getOwnDrones();
            REQUIRE(own.size() == 3);
            for (size_t i = 0; i < own.size(); ++i) {
                if (machine == 0) told.push_back(own[i]->now()), places.push_back(own[i]->position());
                CHECK(own[i]->errand.UID == told[i].UID);
                // A machine that has just joined shows the drones a little late, until their next errand.
                CHECK(own[i]->position().distanceTo(places[i]) < (machine < 2 ? 12 : 40));
            }
        }
    };
    hunt.seconds(9);
    compare();
    hunt.come();
    hunt.seconds(2.2);
    compare();
    hunt.seconds(60);
    for (size_t machine = 0; machine < hunt.size(); ++machine) {
        hunt[machine];
        CHECK(of(".inventory.iron") == 4);
        CHECK(Level->drops->getAllDrops().empty());
    }

    hunt[0];
    set(".kolv.maxhealth", 1e6), set(".kolv.health", 1e6);
    set(".droneyard.battledronecount", 2), set(".droneyard.battleability", 1);
    set(".monsters.wavepresent", true);
    Monsters::of("team1")->networkSpawnMonster("walker", "left");
    hunt.seconds(8);
    hunt.come(); // a client joins in the middle of the wave
    for (size_t machine = 0; machine < hunt.size(); ++machine) {
        hunt[machine];
        CHECK(inTheAir() == 2);
    }
}

TEST_CASE("a pause halts all drones, and the next run begins with its own") {
    Yard hill;
    set(".droneyard.battledronecount", 2), set(".droneyard.battledronespawntime", 0.5);
    set(".droneyard.battleability", 1);
    Yard::lay({0, 9});
    hill.night(2.5);
    auto places = [] {
        std::vector<Vec2> all{dispatcher()->getOwnDrones()[0]->position()};
        for (Node* drone : tree().group("team1-battle_drones")) all.push_back(drone->as2D()->position());
        return all;
    };
    GameWorld->pause(true);
    // One step for the pause to take hold before the places are noted, since they are compared
    // exactly.
    hill.steps(1);
    auto before = places();
    CHECK(before.size() == 3);
    hill.seconds(1);
    CHECK(places() == before);
    GameWorld->unpause();
    hill.seconds(1);
    CHECK(places() != before);

    StageManager->startStage("stages/title/title");
    hill.seconds(3);
    hill.start();
    hill.seconds(4);
    CHECK(inTheAir() == 0);
    CHECK(dispatcher()->getOwnDrones().size() == 1);
    // The dispatcher knows its own drones alone. The group also shows one that might be left over
    // from the run before.
    CHECK(tree().group("team1-transport_drones").size() == 1);
}

TEST_CASE("the drone of a cave leaves it fast, on all machines") {
    Hollow cave("drone", 1);
    cave.feed();
    cave.seconds(6);
    for (size_t i : {0, 1}) {
        auto drones = cave.at(i)->child<DroneDispatcher>()->getOwnDrones();
        REQUIRE(drones.size() == 1);
        // The same speed with which a Vavidudi starts out, before its first delivery slows it down
        // to 47.
        CHECK(drones[0]->errand.baseSpeed == 80);
    }
}
