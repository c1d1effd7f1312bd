// Caves that have to be fed, and caves that take what comes near.
#include "content/caves/dragoncave/LunarNewYearDragonCave.h"
#include "content/caves/drillicave/VovidededCave.h"
#include "content/caves/dronecave/DroneCave.h"
#include "content/caves/scannercave/ScannerCave.h"
#include "content/drop/egg/Egg.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "systems/audio/Sound.h"
#include "tests/caves/Hollow.h"

// The cave runs on two machines, 0 and 1. Each resource is fed from machine 0's side of the story
// and the checks on machine 1 show that the state has crossed over.
TEST_CASE("the scanner rises once it has iron and water, and lets all players see further") {
    Hollow cave("scanner", 1);
    cave.feed("LeftRes");
    cave.seconds(3);
    // With only one of its two resources the scanner must refuse to be used.
    CHECK(!cave.press(1));
    // Taken after the first resource has been used up and before the second arrives. The loaded
    // cave further down gets only the second, so it can rise only if this state remembers the
    // first.
    Dict half = cave.at(0)->serialize();
    cave.feed("RightRes");
    cave.seconds(5);
    CHECK(cave.press(1));
    cave.steps(20);
    // The use came from machine 1, but the wider view has to reach both. The last check in the
    // loop shows that the scanner works just once, for whoever tries.
    for (size_t i : {0, 1}) {
        cave.on(i);
        CHECK(Data->real("map.revealdistance") == 2);
        CHECK(Level->map->isRevealed({0, 10})); // rock two cells below the open ones
        CHECK(!cave.press(i));
    }
    Hollow loaded("scanner");
    loaded.at(0)->deserialize(half);
    loaded.feed("RightRes");
    loaded.seconds(5);
    CHECK(loaded.press(0));
}

TEST_CASE("the hatch in a cave opens for one iron, and its drone works for the team that brought it") {
    Hollow cave("drone", 1);
    cave.feed();
    cave.seconds(2);
    // Two seconds after the iron the hatch is still on its way open, so the save below falls into
    // the middle of the opening. Four more seconds are enough for the drone to come out.
    for (size_t i : {0, 1}) CHECK(cave.at<DroneCave>(i)->opening);
    Dict half = cave.at(0)->serialize();
    cave.seconds(4);
    for (size_t i : {0, 1}) {
        auto drones = cave.at(i)->child<DroneDispatcher>()->getOwnDrones();
        // Exactly one drone on each machine: a guest must show the host's drone and not make a
        // second one.
        REQUIRE(drones.size() == 1);
        CHECK(drones[0]->teamId == "team1");
        CHECK(!cave.at<DroneCave>(i)->hasDrone);
    }
    Hollow loaded("drone");
    loaded.at(0)->deserialize(half); // a save from the moment in which the door opened
    loaded.seconds(5);
    CHECK(loaded.at(0)->child<DroneDispatcher>()->getOwnDrones().size() == 1);
}

// Counted from the first water, she eats at 2 seconds and has two drillbots at 6. At 6 + 50 = 56
// seconds she still asks for nothing, though more water has come, and at 56 + 20 = 76 seconds the
// second pair is there.
TEST_CASE("the drillbots' mother drinks water, has two drillbots, and wants nothing for a minute") {
    Hollow cave("vovideded", 1);
    auto asks = [&](size_t machine) {
        return cave.at(machine)->child<Node2D>("ResourceGrabber/Wanted")->isVisible();
    };
    for (size_t i : {0, 1}) CHECK(asks(i));
    cave.feed();
    cave.seconds(2);
    for (size_t i : {0, 1}) CHECK(cave.at<VovidededCave>(i)->mood == VovidededCave::Mood::Eating);
    for (size_t i : {0, 1}) CHECK_FALSE(asks(i));
    cave.seconds(4);
    for (size_t i : {0, 1}) CHECK(cave.drops(i, "drillbot").size() == 2);
    cave.on(0);
    CHECK(holds(GameWorld->runModifiersToUnlock, "vovideded"));
    // the property exists even if the team has never had this gadget
    CHECK(Data->real("team1.drillbot.amount") == 16);
    // This water comes while she wants none. It must neither be lost nor lead to an early birth.
    cave.feed();
    cave.seconds(50);
    for (size_t i : {0, 1}) CHECK_FALSE(asks(i));
    CHECK(cave.drops(0, "drillbot").size() == 2);
    cave.seconds(20);
    CHECK(cave.drops(0, "drillbot").size() == 4); // the mother got a second load of water, which was waiting
}

TEST_CASE("a pause delays the birth of drillbots in a cave, and the pull of the bones") {
    // Leaves the game paused, so that the caller can check what stood still, and then has to call
    // unpause() itself. Machine 0 is selected again at the end, because the checks read its world.
    auto pauseFor = [](Hollow& cave, double time) {
        cave.on(0);
        GameWorld->pause(true);
        cave.seconds(time);
        cave.on(0);
    };
    Hollow den("vovideded");
    den.feed();
    den.seconds(1);
    // The test above has its drillbots within 6 seconds of the water. One second has run here, so
    // a clock that ignored these 6 seconds of pause would show drillbots by now.
    pauseFor(den, 6);
    CHECK(den.drops(0, "drillbot").empty());
    GameWorld->unpause();
    den.seconds(6);
    CHECK(den.drops(0, "drillbot").size() == 2);

    Hollow bones("halloween");
    bones.on(0);
    auto driller = Diggers::tarrow(0);
    driller->techId = "tarrow1";
    Vec2 before = driller->position();
    CHECK(bones.press(0));
    pauseFor(bones, 2);
    // The pull had already been started by press(), so only the pause can keep the Tarrow within
    // one unit of its place and in its old skin.
    CHECK(driller->position().distanceTo(before) < 1);
    CHECK(driller->skinId != "skin3");
    GameWorld->unpause();
    bones.seconds(2);
    CHECK(driller->skinId == "skin3");
}

TEST_CASE("the drillbots' mother snores, except while she looks at a player nearby") {
    Hollow cave("vovideded");
    auto den = cave.at<VovidededCave>(0);
    auto snore = den->child<Sound>("SleepingLoop");
    // Puts the Tarrow to the right of the mother, at a distance counted from her and not from the
    // cave's corner. The three steps give the cave time to notice it.
    auto stand = [&](double away) {
        Diggers::tarrow(0)->setPosition(den->child<Node2D>("Drillmother")->globalPosition() + Vec2(away, 0));
        cave.steps(3);
    };
    stand(150);
    // At 150 she doesn't notice the player, at 40 she does. The snore changes within the few steps
    // of stand(), while her mood needs up to three seconds to follow.
    CHECK(snore->shouldPlay);
    stand(40);
    CHECK(!snore->shouldPlay);
    cave.seconds(3);
    CHECK(den->mood == VovidededCave::Mood::Looking);
    stand(150);
    CHECK(snore->shouldPlay); // the mother snores again while her eyes fall shut
    cave.seconds(3);
    CHECK(den->mood == VovidededCave::Mood::Sleeping);
    CHECK(snore->shouldPlay);
}

TEST_CASE("the portal sends ore home, one after the other, and leaves the rest") {
    Hollow cave("portal", 1);
    Vec2 ring = cave.at(0)->child<Node2D>("TeleportArea")->globalPosition();
    for (int i = 0; i < 10; ++i) { // one after the other, as a heap would push some out of the portal's reach
        // Even turns bring water and odd ones iron, which makes five of each, the stock expected
        // below.
        cave.bring(i % 2 ? "iron" : "water", ring);
        cave.seconds(0.4);
    }
    // None of these is ore, so each must still be there as a drop after the portal has had time to
    // work.
    for (auto type : {"egg", "seed", "drillbot"}) cave.bring(type, ring);
    cave.seconds(4);
    cave.on(0);
    CHECK(Data->real("team1.inventory.iron") == 5);
    CHECK(Data->real("team1.inventory.totalwater") == 5);
    for (auto type : {"egg", "seed", "drillbot"}) {
        REQUIRE(cave.drops(0, type).size() == 1);
        CHECK(!cave.drops(0, type)[0]->independent);
    }
    cave.seconds(0.5);
    // Ore that has been added to the stock may not stay behind as a drop on either machine, or it
    // would count twice.
    for (size_t i : {0, 1}) CHECK(cave.drops(i, "iron").empty());
}

TEST_CASE("a bomb let go in the portal bursts right there") {
    Hollow cave("portal");
    Vec2 ring = cave.at(0)->child<Node2D>("TeleportArea")->globalPosition();
    // The bomb is let go where its carrier stands, so the Tarrow has to be in the ring first.
    Diggers::tarrow(0)->setPosition(ring);
    auto bomb = cave.bring("cavebomb", ring);
    Level->drops->networkPickup(bomb, "player1");
    cave.steps(10);
    Level->drops->networkDrop(bomb, "player1");
    // The bomb is still there 2.8 seconds after it was let go and gone at 3.3, so it bursts
    // between the two. Until then it has to stay within two tiles of the ring.
    cave.seconds(2.8);
    REQUIRE(cave.drops(0, "cavebomb").size() == 1);
    CHECK(!bomb->independent);
    CHECK(bomb->globalPosition().distanceTo(ring) < 2 * TILE_SIZE);
    cave.seconds(0.5);
    CHECK(cave.drops(0, "cavebomb").empty());
}

TEST_CASE("the dragon wakes for cobalt, lights its lantern, and leaves an egg of its own") {
    Hollow cave("lunar", 1);
    CHECK(!cave.press(0));
    cave.feed();
    cave.seconds(5);
    // Machine 1 wakes the dragon, and the egg is then looked for on machine 0.
    CHECK(cave.press(1));
    cave.steps(20);
    REQUIRE(cave.drops(0, "egg").size() == 1);
    CHECK(as<Egg>(cave.drops(0, "egg")[0])->forcePetId == "pet8");
    cave.seconds(5);
    for (size_t i : {0, 1}) CHECK(!cave.press(i));
}

TEST_CASE("only the first Tarrow is pulled to the bones in the cave, and then it wears their suit") {
    Hollow cave("halloween", 1);
    CHECK(!cave.press(1));
    // Each machine has its own Tarrow object, so the change by hand is made on both. Without it
    // the cave refuses, as the check before shows.
    for (size_t i : {0, 1}) cave.on(i), Diggers::tarrow(1)->techId = "tarrow1";
    CHECK(cave.press(1));
    cave.steps(10);
    cave.on(1);
    CHECK(Diggers::tarrow(1)->externallyMoved);
    // Saved while the Tarrow is still being pulled, so the bones must still count as being in the
    // cave. The later save is made when the suit is on.
    Dict early = cave.at(0)->serialize();
    cave.seconds(1.5);
    for (size_t i : {0, 1}) {
        cave.on(i);
        CHECK(!Diggers::tarrow(1)->externallyMoved);
        CHECK(Diggers::tarrow(1)->skinId == "skin3");
    }
    cave.on(0);
    CHECK(holds(GameWorld->newSkinsToUnlock, "skin3"));
    Dict late = cave.at(0)->serialize();
    CHECK(early.get("hasSkeleton") == Value(true)); // a save from before anybody wore the suit
    CHECK(late.get("hasSkeleton") == Value(false));
}
