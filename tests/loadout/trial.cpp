// The Kolv above the hall, where players can try its weapon.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/BattleInputProcessor.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/shared/Carryable.h"
#include "stages/loadout/MonstersMock.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "tests/loadout/Flight.h"
#include "tests/loadout/Visit.h"

namespace {
// Begins each test with the player already in the seat of the hall's Kolv, with everything
// unlocked.
struct Trial : Visit {
    Trial() {
        GameWorld->unlockEverything();
        sitDown();
    }
    // Puts the player into the Kolv and uses its first station. A change of Kolv throws the player
    // out, so tests call this again afterwards. It stops the test if the seat isn't taken.
    void sitDown() {
        tarrow()->teleport(kolv()->getTarrowPosition());
        kolv()->stations[0]->useHit(tarrow());
        seconds(0.2);
        REQUIRE(tarrow()->isInsideStation);
    }
    // Looked up at each call, because choosing another Kolv replaces the object and a kept pointer
    // would go stale.
    static Kolv* kolv() { return Level->getKolv("team1"); }
    static size_t monsters() { return hall()->child<MonstersMock>()->monsterSynchronizer->count(); }
};
} // namespace

TEST_CASE("a player who sits down in the hall's Kolv controls the weapon at once, and monsters come") {
    Trial trial;
    CHECK(as<BattleInputProcessor>(InputSystem->getLastChild(0)));
    trial.seconds(3.5);
    CHECK(trial.monsters() == 0);
    trial.seconds(1);
    CHECK(trial.monsters() == 1);
    size_t most = 0;
    for (int second = 0; second < 20; ++second) {
        trial.seconds(1);
        most = std::max(most, trial.monsters());
    }
    CHECK(most == 3);
    trial.tap("ui_cancel");
    trial.seconds(1);
    CHECK_FALSE(trial.tarrow()->isInsideStation);
}

// Nobody aims here: the weapon sweeps from side to side and fires until five monsters have come.
// As only three live at a time, the fifth can't come unless earlier ones died.
TEST_CASE("the laser and the artillery can kill the monsters of the hall") {
    for (std::string kolvId : {"kolv1", "kolv3"}) {
        CAPTURE(kolvId);
        Trial trial;
        for (auto health : {"walker.health", "flyer.health"}) Data->apply(health, 1); // one hit kills
        trial.choices()->kolvSelected(kolvId, "team1");
        trial.seconds(0.5);
        int came = 0;
        trial.hall()->child<MonstersMock>()->monsterSynchronizer->spawned.connect(trial.hall(),
                                                                                  [&](Monster*) { ++came; });
        // The choice above has put the player out of the seat.
        trial.sitDown();
        for (int sweep = 0; sweep < 150 && came < 5; ++sweep) {
            auto side = sweep % 2 ? "ui_left" : "ui_right";
            trial.press(side);
            for (int shot = 0; shot < 5; ++shot) { // a grenade flies when the key is released
                trial.press(kolvId + "_fire");
                // Holds the key for 0.3 to 0.7 seconds. Sweep 0 starts with 0.3 and sweep 1 with
                // 0.4, so each length is tried at different angles of the weapon.
                trial.seconds(0.3 + 0.1 * ((shot + sweep) % 5));
                trial.release(kolvId + "_fire");
                trial.seconds(0.4);
            }
            trial.release(side);
        }
        CHECK(came >= 5); // only three live at a time, so some were killed
    }
}

TEST_CASE("ore that gets out beside the Kolv doesn't lie there for good") {
    Trial trial;
    trial.seconds(0.1);
    // The weak pointer turns false once the ore is gone. It is required to be valid first, so that
    // a failed spawn can't pass as a removal.
    Weak<Carryable> stray(Level->drops->networkSpawn(
        {.type = "iron", .position = trial.kolv()->position() + Vec2(400, -40), .impulse = {}}));
    REQUIRE(stray);
    trial.seconds(3);
    CHECK_FALSE(stray);
}

// Three rounds, since mending only once would pass a single one. Each must end at exactly the
// health from before the damage.
TEST_CASE("the Kolv of the hall mends itself, as often as it takes") {
    Trial trial;
    double whole = Data->real("team1.kolv.health");
    for (int time = 0; time < 3; ++time) {
        trial.kolv()->requestEnvironmentalDamage(450, "test");
        CHECK(Data->real("team1.kolv.health") < whole);
        trial.seconds(6);
        CHECK(Data->real("team1.kolv.health") == whole);
    }
}

TEST_CASE("a player in the seat stands on the new Kolv's floor when another Kolv is chosen") {
    Trial trial;
    // Long enough for a monster to come, so that the count of zero below means they were cleared
    // away.
    trial.seconds(6);
    trial.choices()->kolvSelected("kolv3", "team1");
    trial.seconds(1);
    CHECK(trial.kolv()->techId == "kolv3");
    // Exactly one weapon: the old one is gone and the new one is there.
    CHECK(trial.kolv()->child("PrimaryGadgetContainer")->children().size() == 1);
    CHECK_FALSE(trial.tarrow()->isInsideStation);
    CHECK(trial.tarrow()->getIsInsideKolv());
    // The keys must no longer steer a weapon after the seat is lost.
    CHECK_FALSE(as<BattleInputProcessor>(InputSystem->getLastChild(0)));
    CHECK(trial.monsters() == 0);
    trial.sitDown();
    CHECK(Data->real("team1.kolv.health") == Data->real("team1.kolv.maxhealth"));
}

// One player hovers where the next Kolv may have a wall, and the other sits in the seat when the
// Kolv disappears. Both must end up in a place where they can move.
TEST_CASE("players in the hall's Kolv don't get stuck when it changes or disappears") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    for (int device : {0, 1}) visit.hall()->addNewDevice(device);
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(1);
    auto flies = visit.tarrow("player1"), sits = visit.tarrow("player2");
    REQUIRE(sits);
    for (std::string kolvId : {"kolv2", "kolv3", "kolv4", "kolv1"}) {
        CAPTURE(kolvId);
        flies->teleport({40, -60}); // in the open in some Kolvs, but inside a wall in others
        visit.choices()->kolvSelected(kolvId, "team1");
        visit.seconds(0.5);
        // Set down at 40 to the side, the player must have been brought back within 30 of the
        // middle.
        CHECK(std::abs(flies->position().x) < 30);
    }
    sits->teleport(Trial::kolv()->getTarrowPosition());
    Trial::kolv()->stations[0]->useHit(sits);
    visit.seconds(0.2);
    REQUIRE(sits->isInsideStation);
    visit.choices()->gameModeSelected("versus"); // in this mode the hall has no Kolv
    visit.seconds(1);
    CHECK(sits->teamId == "team2");
    // An empty tile under each of them means that nobody is stuck in rock.
    for (Tarrow* tarrow : {flies, sits})
        CHECK(Level->map->isTileEmpty(Level->map->getTileCoord(tarrow->position())));
}

TEST_CASE(
    "a player who tries the weapon when versus is chosen comes into the hall, and can't fly out of it") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    for (int device : {0, 1}) visit.hall()->addNewDevice(device);
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(1);
    Tarrow* above = visit.tarrow("player2");
    // Two legs straight up the middle, first to 210 and then to -20, as y grows downwards.
    for (double y : {210, -20}) flyTo(visit, Vec2(0, y), 1); // up the open shaft, without digging
    visit.tap("ui_select", 1);
    visit.seconds(1);
    REQUIRE(above->isInsideStation);
    visit.choices()->gameModeSelected("versus"); // closes the shaft
    visit.seconds(1);
    // Pushes sideways for three seconds, to show that there is no way out past the closed shaft.
    visit.press("ui_left", 1);
    visit.seconds(3);
    Vec2i cell = Level->map->getTileCoord(above->position());
    CHECK(cell.y > 3); // below the ceiling
    CHECK(Level->map->isTileEmpty(cell));
}
