// The watchers that the game itself places for achievements. Just below the threshold nothing happens; at the
// threshold all players who have earned the achievement get it, on host and client.
#include "content/drop/egg/Egg.h"
#include "content/gadgets/condenser/Condenser.h"
#include "content/gadgets/converter/Converter.h"
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/gadgets/drillbot/DrillbotSynchronizer.h"
#include "content/gadgets/lift/Lift.h"
#include "content/gadgets/probe/ProbeMarker.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow2/Bundle.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "game/SaveGame.h"
#include "systems/Const.h"
#include "systems/achievements/Achievements.h"
#include "tests/gadgets/Quarry.h"
#include "tests/modes/Arena.h"

namespace {
// Plays on two machines at once and brings each achievement first to just below its threshold,
// then to it. `Watched` does the common work: its `check` runs the two steps on the host, waits,
// and looks at both machines, while the tests supply the feats as pairs of functions. Indexing the
// run chooses the machine that globals such as `Level` and `Data` stand for, and helpers may leave
// another one chosen, so much of the code goes back to 0 before it acts. Feats in one test share
// the run and build on the values left by those before them. Two tests stand apart: one loads a
// save, the other measures a real flight.
const Arena::Kind PRESTIGE{.mode = "prestige", .config = {{"variant", "prestige-endless"}}};

// An arena in which the second player has joined from the start. Machine 0 is the host, machine 1
// the client of `player2`.
struct Watched : Arena {
    explicit Watched(const Kind& kind) : Arena(kind) { come(); }

    struct Feat {
        const char* id;
        // Bring the run to just below the achievement's threshold, and then to it. Called on the host.
        std::function<void()> almost, done;
        bool isOwn = false; // true: only the second player, who plays on the client, earns it
    };
    // Leaves `machine` chosen, which is why `check` returns to the host before it calls a feat's
    // function.
    bool isOpen(size_t machine, const char* id) { return (*this)[machine], Achievements->isOpen(id); }
    void check(std::initializer_list<Feat> feats) {
        for (auto& feat : feats) {
            CAPTURE(std::string(feat.id));
            (*this)[0];
            feat.almost();
            // Gives the change time to reach the client and the watchers on both machines.
            seconds(0.3);
            for (size_t machine : {0, 1}) CHECK(isOpen(machine, feat.id));
            (*this)[0];
            feat.done();
            seconds(0.3);
            // A feat of the team must be closed on the host as well, while one of the second
            // player's own must still be open there.
            CHECK(isOpen(0, feat.id) == feat.isOwn);
            CHECK_FALSE(isOpen(1, feat.id));
        }
    }
    void dig(const std::vector<Vec2i>& cells) {
        // The host comes last so that it is the chosen machine when the cells are freed.
        for (size_t machine : {1, 0})
            for (Vec2i cell : cells) (*this)[machine], Level->map->revealTile(Vec2(cell));
        auto isOpen = [&](Vec2i cell) { return Level->map->isTileEmpty(cell); };
        // One call needn't open every cell, so it is repeated, at most 100 times with three steps
        // each. Cells that are already open end the loop at once.
        for (int patience = 100; patience > 0 && !std::ranges::all_of(cells, isOpen); --patience)
            Level->map->freeTiles(cells), steps(3), (*this)[0];
        REQUIRE(std::ranges::all_of(cells, isOpen));
    }
    // Gives the client's own copy of the Tarrow and leaves the client chosen, so a caller that
    // goes on with work for the host needs `run[0]` first.
    Tarrow* guest() { return (*this)[1], Tarrows->getTarrow("player2"); }
    // changes an object on the host, which tells the others
    template <class T> void change(const std::function<void(T&)>& how) {
        // Searches below the team's Kolv for a node whose name begins with the name of the type.
        // The host has to be chosen, and the gadget must already be there.
        T* thing = Level->getKolv("team1")->template descendant<T>(std::string(T::info().name) + "*");
        REQUIRE(thing);
        how(*thing);
        // Writing a field sends nothing by itself; this call makes the synchronizer pass the new
        // state on.
        thing->template child<StateSynchronizer>()->changed();
    }
    // Returns a function for a feat and applies nothing yet. Code that wants the value at once
    // adds a second pair of brackets.
    std::function<void()> set(const std::string& key, const Value& value) {
        return [=] { Data->apply(key, value); };
    }
    // The greatest health is read when the function runs, so the share fits the value at that
    // moment.
    std::function<void()> health(double share) {
        return [=] { Data->apply("team1.kolv.health", share * Data->real("team1.kolv.maxhealth")); };
    }
};
} // namespace

TEST_CASE("achievements of a relic hunt, for a team or for one player, are earned at their threshold") {
    Watched run({.mode = "relichunt"});
    run[0];
    for (auto gadget :
         {"blastmining", "condenser", "converter", "lift", "orchard", "repellent", "shield", "player2.probe"})
        GameWorld->serverAddUpgrade(gadget, "team1");
    // The gadgets need to be in the scene before `change` can find them.
    run.seconds(0.5);
    // For values that each machine keeps for itself, such as run statistics. Setting them on the
    // host alone would leave the client's watcher without them.
    auto each = [&](auto act) { // runs on every machine
        return [&run, act] {
            for (size_t machine : {0, 1}) run[machine], act();
        };
    };
    auto spawn = [&](const char* type) {
        run[0];
        return Level->drops->networkSpawn({.type = type, .position = Level->map->getTilePos({0, -1})});
    };
    auto pickUp = [&] {
        Carryable* ore = spawn("iron");
        // The drop has to be known on both machines before it is picked up.
        run.steps(5);
        run[0];
        Level->drops->networkPickup(ore, "player1");
    };
    // The eight steps after each repetition let the watchers see it as a change of its own.
    // Without them, several would melt into one.
    auto countTo = [&](int times, auto one) {
        return [&run, times, one] {
            for (int i = 0; i < times; ++i) one(), run.steps(8), run[0];
        };
    };
    // The feat counts what is taken out: emptying 9 units isn't enough, and 1 more makes 10.
    auto water = [&](int units) {
        return [&run, units] {
            run.change<Condenser>([=](Condenser& it) { it.resourceCount = uint8_t(units); });
        };
    };
    // Opening and then resting is one use. Nine rounds leave the achievement open, the tenth earns
    // it.
    auto drum = [&] {
        for (auto state : {Converter::State::OPENING, Converter::State::IDLE})
            run.change<Converter>([=](Converter& it) { it.state = state; }), run.steps(8), run[0];
    };
    run[0];
    // The orchard's feat depends on the time between waves, so its values are shares of it: 0.73
    // is too short, 0.74 is enough.
    double pause = GameWorld->getTimeBetweenWaves("team1");
    auto travel = [](double far) {
        return [far] { GameWorld->achievementStats["player2.travelledDistance"] = far; };
    };
    auto charges = [](double used) {
        return [used] { GameWorld->achievementStats["player2.blastcharges_used"] = used; };
    };
    // Moves the Tarrow on the client, where its player sits.
    auto guestTo = [&](double y) { return [&run, y] { run.guest()->setPosition({0, y}); }; };
    // The order matters, as values stay from one feat to the next. Health, for instance, goes down
    // from 11 % to 10 % for the rescue, and then to 2 % and 1 % for the wave; only then do the
    // feats follow that don't depend on it.
    run.check({
        {"RESOURCES_COBALTRESCUE", [&] { run.health(0.11)(), pickUp(); },
         [&] { run.health(0.1)(), pickUp(); }},
        {"KOLV_LOWHEALTH", [&] { run.health(0.02)(), run.steps(5), run.wave(); },
         [&] { run.health(0.01)(), run.steps(5), run.wave(); }},
        {"RESOURCES_COBALTSTACK", run.set("team1.inventory.sand", 7), run.set("team1.inventory.sand", 8)},
        {"SHIELD_STRONG",
         [&] { run.set("team1.shield.strength", 80)(), run.set("team1.shield.additionalstrength", 119)(); },
         run.set("team1.shield.additionalstrength", 120)},
        {"CONDENSER_USE", countTo(1, [&] { water(9)(), run.steps(8), run[0], water(0)(); }),
         countTo(1, [&] { water(1)(), run.steps(8), run[0], water(0)(); })},
        {"CONVERTER_USE", countTo(9, drum), countTo(1, drum)},
        {"REPELLENT_BIGDELAY",
         [&] {
             // The watcher gets to see a delay of 1 before it grows to 1.4, which is still too
             // little; the next step makes it 1.9.
             run.set("team1.repellent.delayedcycles", 1)(), run.steps(5),
                 run.set("team1.repellent.delayedcycles", 1.4)();
         },
         run.set("team1.repellent.delayedcycles", 1.9)},
        {"LIFT_TRANSPORT", each([] { GameWorld->incrementRunStat("lift_carried_drops", "team1", 199); }),
         each([] { GameWorld->incrementRunStat("lift_carried_drops", "team1"); })},
        {"ORCHARD_LONG", run.set("player2.orchard.remainingbuffduration", 0.73 * pause),
         run.set("player2.orchard.remainingbuffduration", 0.74 * pause), true},
        {"PROBE_USE", each([] {
             // Fourteen markers at x from 0 to 13. The fifteenth, at x 14, earns the achievement.
             for (int x = 0; x < 14; ++x) ProbeMarker::put("team1", {x, 3}, 0, 15);
         }),
         each([] { ProbeMarker::put("team1", {14, 3}, 0, 15); }), true},
        {"TARROW_MARATHON", each(travel(175'800)), each(travel(175'810)), true},
        {"BLASTMINING_USE", each(charges(14)), each(charges(15)), true},
        {"TARROW_BOTTOM", guestTo(2475), guestTo(2482), true},
    });
}

TEST_CASE("achievements for loads, finds and empty mines are earned at their threshold, not before") {
    Watched run({.mode = "relichunt"});
    run[0];
    GameWorld->serverAddUpgrade("lift", "team1");
    std::vector<Vec2i> shaft, rest;
    // Splits a field of 3 by 12 cells: the middle column is the shaft with 12 cells, and `rest`
    // gets 23 of the other 24. The cell {1, 11} is in neither list, so that the mine isn't empty
    // until the very last step.
    for (int y = 0; y < 12; ++y)
        for (int x = -1; x <= 1; ++x)
            if (x == 0)
                shaft.push_back({x, y});
            else if (x < 0 || y < 11)
                rest.push_back({x, y});
    run.dig(shaft);
    run.seconds(16); // until the lift has grown that far down
    auto spawn = [&](const char* type, Vec2 place) {
        run[0];
        auto find = Level->drops->networkSpawn({.type = type, .position = place, .team = "team1"});
        REQUIRE(find);
        return find;
    };
    auto at = [&](Vec2i cell) { return run[0], Level->map->getTilePos(cell); };
    // Lays the pieces in rows of three, at x -5, 0 and 5, with each row 6 px above the one before.
    // Sixty pieces thus fill twenty rows.
    auto pour = [&](int count) {
        while (count-- > 0) spawn("iron", at({0, 10}) + Vec2(count % 3 * 5 - 5, -count / 3 * 6));
    };
    auto robot = as<Drillbot>(spawn("drillbot", at({0, 11})));
    run.steps(5);
    // One treat is a rise of the buffed hits to 3 with the message `Eat`, then a return to 0, so
    // that the next treat is a rise again. Nine treats are too few, the tenth earns it.
    auto feed = [&](int times) {
        while (times-- > 0)
            for (int hits : {3, 0}) {
                run[0];
                robot->remainingBuffedHits = uint8_t(hits);
                DrillbotSynchronizer::tell(*robot, DrillbotSynchronizer::Step::Eat);
                run.seconds(0.3);
            }
    };
    run.check({{"VOVIDEDED_TREATS", [&] { feed(9); }, [&] { feed(1); }}});
    run[0];
    // The robot leaves the shaft before the ore is poured in. Its `UID` names it on all machines.
    Level->drops->networkFreeDrop(robot->UID);
    // The second load comes on top of the first: 60 pieces don't jam the lift, 100 do.
    run.check({{"LIFT_JAM", [&] { pour(60); }, [&] { pour(40); }}});
    run[0];
    for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
    // Digging `rest` leaves one cell of the field, and the second step opens it.
    run.check({{"MINE_ALL", [&] { run.dig(rest), run.seconds(1.5); },
                [&] { run.dig({{1, 11}}), run.seconds(1.5); }}});

    // Sends both players below the bottom of the shaft, so nobody is near the Kolv. Each machine
    // moves the Tarrow that is local to it.
    auto away = [&] {
        for (size_t machine : {0, 1})
            run[machine], Tarrows->local.first()->teleport(Level->map->getTilePos({0, 11}) + Vec2(0, 200));
        run.seconds(0.5);
        run[0];
    };
    run[0];
    Kolv* kolv = Level->getKolv("team1");
    Vec2 nest = as<Node2D>(kolv->getDropTarget("egg"))->globalPosition() - Vec2(0, 8),
         home = kolv->getTarrowPosition();
    away();
    auto egg = as<Egg>(spawn("egg", nest));
    run.check({{"PET_FOUND",
                [&] {
                    // Waits at most 600 steps for the egg to get warm. If it never does, the
                    // REQUIRE below ends the test.
                    for (int patience = 600; patience > 0 && egg->phase < Egg::Phase::Warm; --patience)
                        run.steps(1), run[0];
                    // Ends the warm phase at once instead of waiting for it. The egg then breaks
                    // with nobody at home, which must not count yet; in the second step the host's
                    // player arrives.
                    egg->countDown = 0;
                    run.seconds(0.5);
                    run[0];
                    REQUIRE(egg->phase == Egg::Phase::Broken);
                },
                [&] { Tarrows->local.first()->teleport(home); }}});

    // The second player flies home with nineteen pieces first, then with twenty.
    auto bring = [&](int count) {
        // Both players start from below again, so the second load is carried home like the first.
        away();
        Vec2 place = run.guest()->globalPosition();
        std::vector<Carryable*> load;
        while (count-- > 0) load.push_back(spawn("iron", place + Vec2(count % 5 * 5 - 10, count / 5 * 5)));
        run.steps(5);
        run[0];
        for (Carryable* ore : load) Level->drops->networkPickup(ore, "player2");
        run.steps(10);
        // Puts the loaded Tarrow 60 px below home, and the last part is flown by holding the key,
        // so it comes in by moving and not by teleport.
        run.guest()->teleport(home + Vec2(0, 60));
        run.seconds(0.3);
        run[1].press("ui_up");
        run.seconds(2);
        run[1].release("ui_up");
        run[0];
    };
    // This feat is played with a delay between the machines. The empty value after it takes the
    // delay away before the feats that are measured in seconds.
    run.road->weather = {.delay = 0.1};
    run.check({{"TARROW1_SHOPPINGBAG", [&] { bring(19); }, [&] { bring(20); }, true}});
    run.road->weather = {};

    // Both machines keep their own `runTime`, so both are set.
    auto clock = [&](double time) {
        for (size_t machine : {0, 1}) run[machine], GameWorld->runTime = time;
        run[0];
    };
    auto comeAsWaveDoes = [&](double time, double late) {
        // Makes the later `true` a change, also in the second round.
        Data->apply("team1.monsters.wavepresent", false);
        clock(time);
        Data->event("team1.event.tarrows.insidekolv", false, true);
        run.steps(5);
        // Sets the time afresh, so that the few steps since the entry don't add to `late`.
        clock(time + late);
        Data->apply("team1.monsters.wavepresent", true);
    };
    // Monsters 1.5 seconds after the entry are too late, 0.9 seconds are in time. A win at 1300 is
    // too slow; `game.over` is then emptied so that the win at 1199 is a new change.
    run.check({{"TARROW_TIMELY", [&] { comeAsWaveDoes(500, 1.5); }, [&] { comeAsWaveDoes(600, 0.9); }},
               {"RELICHUNT_SPEEDY",
                [&] { clock(1300), Data->apply("game.over", "won"), Data->apply("game.over", ""); },
                [&] { clock(1199), Data->apply("game.over", "won"); }}});
}

TEST_CASE("achievements of the sphere shooter are earned at their threshold, not before") {
    Watched run({.mode = "relichunt", .tarrow = "tarrow2"});
    // Fetches the Tarrow afresh and leaves the client chosen, where the watchers for the second
    // player's own feats are checked.
    auto shooter = [&] { return as<Tarrow2>(run.guest()); };
    REQUIRE(shooter());
    auto sphere = [&] {
        shooter()->networkShootPinball(shooter()->globalPosition(), 1, 0, {150, 0}, 1, 7);
        run.steps(2);
        run[1];
        // The sphere just shot is the last in the client's list. The feats below write into that
        // one.
        return as<Pinball>(shooter()->pinballs.back().get());
    };
    auto reflect = [&](int times) { return [=] { sphere()->consecutiveReflections = times; }; };
    auto fly = [&](double time, int reflections) {
        return [=] {
            Pinball* it = sphere();
            // The long life keeps the sphere from ending by itself before it has reached the 22 or
            // 23 seconds it is said to have flown.
            it->lifeTime = 60, it->timeAlive = time, it->consecutiveReflections = reflections;
        };
    };
    auto load = [&](int spheres) {
        return [&run, shooter, spheres] { // begins without spheres, as only new ones count
            shooter()->remainingSpheres = 0;
            run.steps(2);
            shooter()->remainingSpheres = spheres;
        };
    };
    // Opens a column of six cells, which gives room for the spheres and for the ore at {0, 4}.
    run.dig({{0, 0}, {0, 1}, {0, 2}, {0, 3}, {0, 4}, {0, 5}});
    auto bundle = [&](int count) {
        return [&run, count] {
            Vec2 place = Level->map->getTilePos({0, 4});
            run.guest()->teleport(place);
            run.seconds(0.5);
            run[0];
            std::vector<Carryable*> ore;
            for (int i = 0; i < count; ++i)
                ore.push_back(Level->drops->networkSpawn(
                    {.type = "iron", .position = place + Vec2(i % 5 * 3 - 6, i / 5 * 3 - 6)}));
            run.steps(2);
            run[0];
            // The pointers in `ore` belong to the host. The client has its own objects, so each
            // machine looks its drops up by `UID`.
            std::vector<int> uids;
            for (Carryable* each : ore) uids.push_back(each->UID);
            // The host comes last here too, since `networkBundle` below is called on it with its
            // own pointers.
            for (size_t machine : {1, 0}) // the shooter takes the ore and sends it off
                for (int uid : uids)
                    run[machine],
                        Tarrows->getTarrow("player2")->attachCarryInternal(Level->drops->getDrop(uid));
            Level->drops->networkBundle(ore, {0, -1}, false, "player2");
        };
    };
    run.apply("player2.tarrow2.bundleduration", 30);
    run.seconds(0.2);
    run.check({{"TARROW2_REFLECTIONS", reflect(39), reflect(40), true},
               {"TARROW2_SPHEREDURATION", fly(22, 0), fly(23, 0), true},
               {"TARROW2_AMMO", load(5), load(6), true},
               {"TARROW2_BIGBUNDLE", bundle(24), bundle(25), true}});
}

TEST_CASE("loading a save earns no achievement, on the host or for a guest who joins") {
    Arena run(PRESTIGE);
    run[0];
    // While this is set, the host's watchers must ignore the values below, though they are past
    // the thresholds: a multiplier of 12 where 10 is enough, and health at 1 % as a wave comes.
    SaveGame->currentLoadingSavegame = true;
    run.apply("team1.prestige.score", 900);
    run.apply("team1.prestige.multiplier", 12);
    run.apply("team1.kolv.health", 0.01 * Data->real("team1.kolv.maxhealth"));
    run.wave();
    run.seconds(0.3);
    run[0];
    SaveGame->currentLoadingSavegame = false;
    // The guest joins after the flag is cleared and finds these high values from the start. They
    // must not look like something that has just been reached.
    size_t guest = run.come();
    for (auto id : {"PRESTIGE_CHUNK", "PRESTIGE_MULTIPLIER", "KOLV_LOWHEALTH", "TARROW_TIMELY"}) {
        CAPTURE(std::string(id));
        for (size_t machine : {size_t(0), guest}) {
            run[machine];
            CHECK(Achievements->isOpen(id));
        }
    }
}

TEST_CASE("achievements of a prestige run are earned at their threshold, not before") {
    Watched run(PRESTIGE);
    // `game.over` is emptied first so that each win is a new change, also when the last run was
    // won already.
    auto win = [&](int score) {
        return [&run, score] {
            run.set("team1.prestige.score", score)();
            Data->apply("game.over", ""), Data->apply("game.over", "won");
        };
    };
    // Starts from a known score: going to 199 is a rise of 199, and going on to 399 is one of 200.
    run.set("team1.prestige.score", 0)();
    run.check({{"PRESTIGE_CHUNK", run.set("team1.prestige.score", 199), run.set("team1.prestige.score", 399)},
               {"PRESTIGE_MULTIPLIER", run.set("team1.prestige.multiplier", 9.9),
                run.set("team1.prestige.multiplier", 10)},
               {"PRESTIGE_WIN", win(999), win(1000)}});
}

TEST_CASE("a Tarrow with all speed upgrades is fast enough in a lift to earn the achievement for speed") {
    Quarry quarry(Quarry::field({}), "lift");
    for (auto upgrade : {"liftorbs", "liftspeed1", "liftspeed2"}) GameWorld->addUpgrade(upgrade, "team1");
    for (int stage = 1; stage <= 4; ++stage)
        GameWorld->addUpgrade("player1.jetpackspeed" + std::to_string(stage), "team1");
    // Gives the lift time to grow down the shaft before the ride.
    quarry.seconds(20);
    Tarrow* miner = Tarrows->first();
    miner->teleport(Quarry::at({0, Quarry::DEEP}));
    quarry.seconds(0.3);
    // The jump to the bottom covers a long way at once, but must not count as speed.
    CHECK(Achievements->isOpen("TARROW1_SPEED"));
    quarry.press("ui_up");
    double fastest = 0;
    // The key stays pressed for the whole ride. `fastest` is there for the message; what decides
    // is whether the watcher saw enough speed.
    for (int i = 0; i < 200; ++i) quarry.steps(1), fastest = std::max(fastest, double(miner->move.length()));
    MESSAGE("at most ", fastest, " px/s");
    CHECK_FALSE(Achievements->isOpen("TARROW1_SPEED"));
}
