// Goblins in whole runs: a player joins while a squad is out, a pause, the end, and the next run.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/tarrow4/Tarrow4.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "content/tutorials/Tutorial.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/Trip.h"
#include "tests/Until.h"
#include "tests/level/Night.h"
#include "tests/loadout/Visit.h"
#include <set>

namespace {
// Drives complete runs with the fourth Tarrow and compares what the host and its clients hold at
// the same moment. The first two tests use Evening, where machine 0 is the host, machine 1 the
// client of player2, and come() returns the index of one more. Globals such as Level, Data,
// Tarrows and tree() mean the machine that was selected last, so a test selects one before it
// reads or acts. The later tests use Night and Visit. There, playClimber has to be set as the
// spoil hook before start(), because it changes the data the level starts from.
void playClimber(LevelStartData& data) { data.loadout->tarrows[0]->tarrowId = "tarrow4"; }
struct Evening : Trip {
    explicit Evening(Weather weather = {}) : Trip(1, weather) {
        setOff([](Loadout& loadout) {
            for (auto& tarrow : loadout.tarrows) tarrow->tarrowId = "tarrow4";
        });
        seconds(4);
        openMine({-2, 0}, {5, 6}); // not too wide for the arms of the fourth Tarrow
    }
    // Selects the machine first and then looks up its goblins. The reference belongs to that
    // machine, so don't use it for statements about another one.
    Goblins& on(size_t machine) {
        (*this)[machine];
        auto goblins = Goblins::of("team1");
        REQUIRE(goblins);
        return *goblins;
    }
    // Digs a hole on the host for player1. The Tarrow is moved to the cell before the hole is
    // spawned there, and the new hole is read from the end of the group. Six punches finish the
    // hole, and the six seconds leave time for the dig animation.
    GoblinBurrow* dig(Vec2i cell) {
        auto& goblins = on(0);
        Tarrow* tarrow = Tarrows->getTarrow("player1");
        tarrow->teleport(Level->map->getTilePos(cell));
        goblins.spawnHole("player1", Level->map->getTilePos(cell));
        auto hole = as<GoblinBurrow>(tree().group("goblin_holes").back());
        REQUIRE(hole);
        for (int i = 0; i < 6; ++i) hole->receivePunch();
        seconds(6);
        // Time has passed on all machines, so the host is selected again before the caller uses
        // the hole.
        return on(0), hole;
    }
};
} // namespace

TEST_CASE("a player who joins while a squad is out sees all goblins, their loads and the holes") {
    Evening evening;
    // Two players with two goblins each.
    REQUIRE(evening.on(0).all().size() == 4);
    // A squad of two raises the number from four to six, which is the minimum in the loop below.
    // The long duration keeps the squad out while the client joins.
    for (auto [name, value] : {std::pair{".holesquad", 2}, {".holesquadduration", 60}, {".squadcount", 1}})
        Data->apply("player1.tarrow4", name, value);
    auto hole = evening.dig({1, 4});
    CHECK(hole->isDugOut());
    evening.on(0).networkTriggerSquad(Tarrows->getTarrow("player1"), hole);
    for (int i = 0; i < 4; ++i)
        Level->drops->networkSpawn({.type = "iron", .position = Level->map->getTilePos({i - 2, 5})});
    evening.seconds(4);
    size_t late = evening.come();
    evening.seconds(3);
    int held = 0;
    for (int i = 0; i < 100; ++i) {
        evening.steps(6);
        std::map<uint32_t, int> loads;
        // The host's goblins by UID. A UID that occurred twice would make this map smaller than
        // the list of goblins on a client, and the size check would fail.
        for (auto goblin : evening.on(0).all()) loads[goblin->UID] = goblin->carriedResourceUid;
        CHECK(loads.size() >= 6);
        for (size_t machine : {size_t(1), late}) {
            auto goblins = evening.on(machine).all();
            CHECK(goblins.size() == loads.size());
            CHECK(tree().group("team1-goblin_holes").size() == 1);
            for (auto goblin : goblins) {
                // Null if the goblin carries nothing that this machine knows, so such a goblin
                // adds nothing to the count.
                Carryable* drop = Level->drops->getDrop(goblin->carriedResourceUid);
                held += drop && drop->isCarriedBy(goblin);
            }
        }
    }
    // Without this minimum, the test would also pass if no goblin ever picked up a lump.
    CHECK(held > 20);

    evening.on(0);
    Network->restartRun(); // while goblins are still at work
    evening.seconds(2);
    REQUIRE(evening.reach(LEVEL_STAGE_SYNC));
    evening.seconds(3);
    for (size_t machine = 0; machine < evening.size(); ++machine) {
        auto goblins = evening.on(machine).all();
        // Each Tarrow is back to its own two goblins, so nothing of the squad has come along into
        // the new run.
        CHECK(goblins.size() == 2 * Tarrows->getAll().size());
        CHECK(std::ranges::all_of(goblins, &Goblin::isInCellar));
        CHECK(tree().group("goblin_holes").empty());
    }
}

// The arms of the client's Tarrow over a bad line: see also tests/tarrow/arms.cpp.
TEST_CASE("all machines see a client's fourth Tarrow dig round corners and bring three loads home") {
    Evening evening({.delay = 0.05, .loss = 0.05});
    evening.on(0);
    Data->apply("player2.tarrow4.punchstrength", 200);
    // Selects the machine and looks the Tarrow up again on each call. Whatever follows climber(1)
    // therefore acts on the client that steers player2.
    auto climber = [&](size_t machine) {
        evening.on(machine);
        return as<Tarrow4>(Tarrows->getTarrow("player2"));
    };
    REQUIRE(climber(1));
    climber(1)->setPosition(Level->map->getTilePos({0, 4}));
    size_t late = 0;
    int works = 0, agree = 0;
    for (Vec2 way : {Vec2::DOWN, Vec2::RIGHT, Vec2::DOWN, Vec2::LEFT}) {
        // The newcomer arrives before the last direction, so it has to take over a Tarrow that is
        // already deep in its tunnel.
        if (way == Vec2::LEFT) late = evening.come();
        for (int step = 0; step < 60 * 8; ++step) {
            Tarrow4* real = climber(1);
            real->moveDirectionInput = way;
            // Mining starts only when it isn't running yet and a tile lies in this direction.
            // Otherwise the input alone moves the Tarrow on through open space.
            if (!real->isMiningMode && real->getTileInDirectionForStart(way)) real->networkStartMining(way);
            evening.steps(1);
            auto task = climber(1)->getTask();
            if (task.work != Tarrow4::Work::Strike) continue;
            ++works;
            // The task was copied from machine 1 before this call selects another machine. The
            // partner is the host for three directions, then the newcomer.
            agree += climber(late ? late : 0)->getTask().cell == task.cell;
        }
        climber(1)->moveDirectionInput = {};
        climber(1)->networkStopMining();
        // Input and mining are stopped first, so that the other machines can catch up before the
        // positions are compared.
        evening.seconds(0.5);
        Vec2 place = climber(1)->globalPosition();
        CHECK(climber(0)->globalPosition().distanceTo(place) < 12);
        if (late) CHECK(climber(late)->globalPosition().distanceTo(place) < 12);
    }
    CHECK(works > 100);
    // News of the next cell arrives late or is lost at first, so the machines can't agree at each
    // step.
    CHECK(agree > works * 0.6);
    evening.on(0);
    // The room of 5 by 6 cells from openMine can account for 30 of these, so more than 15 others
    // must have been dug.
    CHECK(Data->whole("map.tilesDestroyed") > 30 + 15);

    Vec2 place = climber(0)->globalPosition();
    // Clears away what the digging has left, so that the three loads picked up below can only be
    // the water.
    for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
    for (int i = 0; i < 3; ++i)
        Level->drops->networkSpawn({.type = "water", .position = place + Vec2(i * 6 - 6, 4)});
    auto drops = [&](size_t machine) {
        evening.on(machine);
        std::set<int> uids;
        for (auto& [uid, drop] : Level->drops->getAllDrops()) uids.insert(int(uid));
        return uids;
    };
    // The client must know the same drops as the host before it reaches for them.
    REQUIRE(until(evening, [&] { return drops(1) == drops(0); }));
    // One load at a time: the hit is repeated until it succeeds, and the next one waits until the
    // load is really carried.
    for (size_t load = 1; load <= 3; ++load) {
        CHECK(until(evening, [&] { return climber(1)->pickupHit(); }));
        CHECK(until(evening, [&] { return climber(1)->carriedCarryables.size() == load; }));
    }
    double before = (evening.on(0), Data->ofOr("team1.inventory.water", 0).real());
    // Calling climber(1) in the condition also selects the client, so Level->map is the client's
    // map when the path is searched.
    auto way =
        climber(1) ? Level->map->findPath(climber(1)->globalPosition(), {0, 60}, "team1") : std::nullopt;
    REQUIRE(way);
    // The path ends at (0, 60), and this last point leads straight up from there.
    way->push_back({0, -20});
    size_t next = 0;
    for (int step = 0; step < 60 * 60 && next < way->size(); ++step) {
        Tarrow4* real = climber(1);
        if (real->globalPosition().distanceTo((*way)[next]) < 12) ++next;
        // The index is checked again, since the line above may just have passed the last point.
        if (next < way->size()) real->moveDirectionInput = real->globalPosition().directionTo((*way)[next]);
        evening.steps(1);
    }
    CHECK(next == way->size());
    climber(1)->moveDirectionInput = {};
    evening.seconds(8);
    evening.on(0);
    // The host keeps the count that matters, and it must have grown by exactly the three loads.
    CHECK(Data->ofOr("team1.inventory.water", 0).real() == before + 3);
}

TEST_CASE("a pause halts goblins in the air, and they go when their player leaves") {
    Night night;
    night.spoil = playClimber;
    REQUIRE(night.start());
    night.seconds(8);
    auto goblins = Goblins::of("team1");
    REQUIRE(goblins);
    REQUIRE(goblins->all().size() == 2);
    Goblin* goblin = goblins->all()[0];
    goblin->assignTask(nullptr); // the goblin goes out of the Kolv, and back again
    // Waits at most 120 steps until the goblin is 3 above the entrance, so that the pause catches
    // it on its way.
    for (int i = 0; i < 120 && goblin->globalPosition().y > goblins->entrance().y - 3; ++i) night.steps(1);
    GameWorld->pause(true);
    night.steps(2);
    Vec2 place = goblin->globalPosition();
    night.seconds(2);
    CHECK(goblin->globalPosition() == place);
    GameWorld->unpause();
    night.seconds(6);
    CHECK(goblin->globalPosition() != place);
    CHECK(goblin->isInCellar);

    // The Goblins node itself outlives the Tarrow, so it can still be asked for its list.
    Tarrows->unregisterTarrow(Tarrows->getTarrow("player1"));
    night.seconds(1);
    CHECK(Goblins::of("team1")->all().empty());
}

TEST_CASE("a new player of the fourth Tarrow sees a hint about moving until the Tarrow moves") {
    Night night;
    night.spoil = playClimber;
    // the introduction would pause the game
    GameWorld->tutorialStages["tarrow4_intro"] = Const::TUTORIAL_CONFIRMED;
    LevelStage* stage = night.start();
    REQUIRE(stage);
    Data->apply("team1.monsters.wavecooldown", 1000);
    // Becomes null when the hint is freed, which is how the last check sees that it is gone.
    Weak<Tutorial> hint;
    for (int i = 0; i < 60 && !(hint && hint->isIn); ++i)
        night.seconds(0.5), hint = stage->descendant<Tutorial>("Tarrow4MoveTutorial");
    REQUIRE(hint);
    CHECK(hint->isIn);
    night.seconds(2);
    CHECK(hint);
    night.press("ui_down");
    night.seconds(3);
    CHECK(!hint);
    GameWorld->resetTutorials();
}

TEST_CASE("goblins live below the Kolv in the hall as long as a player has chosen the fourth Tarrow") {
    Visit visit;
    GameWorld->unlockEverything();
    // Changes the Tarrow as a player would by a call to the hall, waits for the change, and looks
    // the goblins up anew.
    auto choose = [&](const char* tarrow) {
        Call(visit.hall(), "changeTarrow", {"player1", tarrow}).here();
        visit.seconds(3);
        REQUIRE(Goblins::of("team1"));
        return Goblins::of("team1");
    };
    auto goblins = choose("tarrow4-skin0");
    REQUIRE(visit.tarrow()->techId == "tarrow4");
    CHECK(goblins->all().size() == 2);
    CHECK(goblins->child<Node2D>("Entrance")->isVisible());
    visit.seconds(5);
    CHECK(std::ranges::all_of(goblins->all(), &Goblin::isInCellar));
    goblins = choose("tarrow1-skin0");
    CHECK(goblins->all().empty());
    CHECK(!goblins->child<Node2D>("Entrance")->isVisible());
}
