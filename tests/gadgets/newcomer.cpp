// A player who joins a run can use the team's gadgets at once.
#include "content/gadgets/repellent/Repellent.h"
#include "content/gadgets/rocketlauncher/RocketLauncher.h"
#include "content/gadgets/shockwave/ShockwaveHammer.h"
#include "content/gadgets/teleporter/Teleporter.h"
#include "content/gadgets/teleporter/TeleporterStation.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/drops/Drops.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Road.h"
#include "game/Tarrows.h"
#include "tests/hunt/Hunt.h"

// Sets up a Kolv with its gadgets on a host that plays alone, then brings in a second machine and
// uses the gadgets from there. The first half, by day, eats from the repellent and travels with
// the teleporter; the second half starts a wave, seats the new player and taps the battle keys.
// Results are read on the host and at the end on both machines, so the code selects a machine
// before each group of calls and again after waiting.
TEST_CASE("a player who has just joined can use the repellent, teleporter, mist, hammers and rockets") {
    Hunt hunt(0, withMeeting(),
              [](LevelStartData& data) { data.loadout->kolvs[0]->primaryGadgetId = "repellent"; });
    hunt.road->weather = {.delay = 0.1, .loss = 0.05};
    // The argument is a null pointer that only tells the lambda its type T, which saves the clumsy
    // syntax for naming a template argument of a lambda.
    auto mounted = [&]<class T>(T*) {
        return Level->getKolv("team1")->descendant<T>(std::string(T::info().name) + "*");
    };
    auto still = [&] { return mounted((Repellent*)nullptr); };
    auto set = [](std::string_view key, const Value& value) { Data->apply("team1", key, value); };
    hunt[0];
    for (auto id : {"teleporter", "missile", "shockwave", "repellentbattleslowdown"})
        GameWorld->addUpgrade(id, "team1");
    set(".kolv.maxhealth", 1e6), set(".kolv.health", 1e6);
    auto station = TeleporterStation::of("team1");
    CHECK(station->useHit(Tarrows->first()));
    hunt.seconds(0.5);
    hunt[0];
    // The teleporter is taken from whoever carries it before it is moved to the place that is
    // checked later.
    Level->drops->networkDropFromAll(station->teleporter());
    station->teleporter()->teleport({0, 100});
    GameWorld->runStarted = true;
    set(".repellent.currentgrowth", 0.999);
    hunt.seconds(2);

    size_t late = hunt.come();
    hunt[late];
    // Looks the player up again at each call, because each machine has its own object for player2.
    auto tarrow = [] { return Tarrows->getTarrow("player2"); };
    CHECK(still()->useHit(tarrow()));
    CHECK(TeleporterStation::of("team1")->useHit(tarrow()));
    hunt.seconds(4);
    hunt[0];
    CHECK(still()->emitting);
    // The player has to arrive near {0, 100}, where the host has put the teleporter, and the host
    // must see it there.
    CHECK(tarrow()->position().distanceTo({0, 100}) < 40);

    hunt[late];
    CHECK(TeleporterStation::of("team1")->teleporter()->useHit(tarrow()));
    hunt.seconds(4);
    hunt[0];
    GameWorld->runStarted = false; // else the game could end this wave before the test does
    set(".monsters.wavepresent", true);
    Monsters::of("team1")->networkSpawnMonster("walker", "left");
    hunt.seconds(1);
    hunt[late];
    auto seat = Level->getKolv("team1")->stations[0];
    // Puts the newcomer at the seat, so the hit below doesn't depend on where the way back has
    // ended.
    tarrow()->setGlobalPosition(seat->getTarrowPosition());
    hunt.seconds(0.2);
    hunt[late];
    CHECK(seat->useHit(tarrow()));
    // Waits up to 30 times 0.1 seconds for the seat to be taken. The late machine is selected in
    // each round, because the condition reads the selected one.
    for (int patience = 30; patience > 0 && !tarrow()->isInsideStation; --patience)
        hunt.seconds(0.1), hunt[late];
    for (auto key : {"kolv_battle", "kolv_ability1", "kolv_ability2"}) hunt[late].tap(key), hunt.seconds(0.5);
    hunt.seconds(0.5); // a lost call is repeated a little later
    // The cast gives both elements the type of `late`; otherwise the list would have no common
    // type.
    for (size_t machine : {size_t(0), late}) {
        CAPTURE(machine);
        hunt[machine];
        CHECK(Data->real("team1.repellent.remainingabilityduration") > 0);
        CHECK(mounted((ShockwaveHammer*)nullptr)->isInCooldown());
        CHECK(mounted((RocketLauncher*)nullptr)->flying().size() == 1);
    }
}
