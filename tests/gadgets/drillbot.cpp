// Drillbots: how they work and rest, what players can do with them, and that all machines see the same.
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/gadgets/drillbot/DrillbotStation.h"
#include "content/gadgets/drillbot/DrillbotTrial.h"
#include "content/map/generation/TileDataGenerator.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "tests/carry/Diggers.h"
#include "tests/gadgets/Found.h"
#include "tests/gadgets/Quarry.h"

namespace {
// Test world for drillbots. letGo sets a robot going, reach steps the world until that robot is in
// the state a check needs, and set and battle change the team's data underneath it.
struct Meadow : Quarry {
    explicit Meadow(std::shared_ptr<MapData> mine = field({})) : Quarry(std::move(mine), "drillbot") {}
    // Puts a robot down at the end of the shaft.
    Drillbot* letGo() {
        auto robot = carried<Drillbot>("drillbot", {0, DEEP});
        // Qualified because this class's own letGo, which takes no argument, hides the one of
        // Quarry.
        Quarry::letGo(robot);
        return robot;
    }
    // Steps the world until the robot is in `state`, for `most` seconds of game time at the
    // longest, and tells whether it got there. The state is looked at before the first step, so a
    // robot that is already there passes with no time spent. Tests must therefore ask for states
    // in the order in which the robot goes through them.
    bool reach(Drillbot* robot, Drillbot::State state, double most = 10) {
        for (int left = int(most / STEP); left > 0 && robot->state != state; --left) steps(1);
        return robot->state == state;
    }
    // The key is just the last part: set("amount", 3) writes team1.drillbot.amount. It goes to
    // whichever Data is current, so tests with several machines pick one first.
    static void set(const char* key, const Value& value) {
        Data->apply(std::string("team1.drillbot.") + key, value);
    }
    static void battle(bool on) {
        for (auto key : {"team1.monsters.wavebattle", "team1.monsters.wavepresent"}) Data->apply(key, on);
    }
};
// A hall whose floor can't be drilled.
std::shared_ptr<MapData> hall(int from, int to) {
    // hall(-3, 3) fills columns -4 to 4: nine border cells for the floor, border at -4 and 4 in
    // the row above it, and seven empty cells between these two walls.
    std::map<Vec2i, int> cells;
    for (int x = from - 1; x <= to + 1; ++x) {
        cells[{x, Quarry::DEEP + 1}] = TILE_BORDER;
        cells[{x, Quarry::DEEP}] = x < from || x > to ? TILE_BORDER : TILE_EMPTY;
    }
    return Quarry::field(cells);
}
// A generated mine, as players find it, with a shaft down to row `depth`.
std::shared_ptr<MapData> mine(int seed, int depth) {
    // This game serves the generator alone. It is gone when the function returns, before the
    // caller's Quarry is built from the result, so the grid has to be a MapData of its own.
    tests::Game game;
    makeServices(game);
    MapArchetype archetype = MapArchetype::load("regular-small").value();
    archetype.ensureNoiseExists();
    TileDataGenerator generator;
    generator.init(archetype, seed, "team1");
    generator.generate();
    auto grid = std::make_shared<MapData>(*generator.popTileData());
    // Clears depth + 1 cells, as row 0 and row `depth` both count. A robot put at {0, depth} thus
    // starts in the open, whatever the seed has placed there.
    for (int y = 0; y <= depth; ++y) grid->clearResource({0, y});
    return grid;
}
} // namespace

TEST_CASE("a drillbot that is set down twelve rows deep digs at least ten tiles in any mine") {
    constexpr int ROW = 12;
    for (int seed = 1; seed <= 8; ++seed) {
        Meadow meadow(mine(seed, ROW));
        auto robot = meadow.carried<Drillbot>("drillbot", {0, ROW});
        // Read before the robot is let go, so that tiles destroyed while the world was set up
        // aren't counted as dug.
        int64_t before = Data->whole("map.tilesDestroyed");
        Quarry::letGo(robot);
        meadow.seconds(80);
        int64_t dug = Data->whole("map.tilesDestroyed") - before;
        CAPTURE(seed);
        CHECK(dug >= 10); // ore slows the robot down, as it is harder than rock
        CHECK(dug <= 24);
    }
}

TEST_CASE("a drillbot sleeps after its last hit, a press wakes it, and another press turns it around") {
    Meadow meadow;
    // The hits are counted on one tile, so that tile has to outlast them all. The low strength
    // sees to that, and the small amount brings sleep on quickly.
    Meadow::set("amount", 3), Meadow::set("drillstrength", 0.1), Meadow::set("sleeptime", 0.2);
    Drillbot* robot = meadow.letGo();
    Tile* wall = Level->map->getTile({-1, Quarry::DEEP});
    int hits = 0;
    wall->tileHit.connect(robot, [&] { ++hits; });
    REQUIRE(meadow.reach(robot, Drillbot::WORKING));
    REQUIRE(meadow.reach(robot, Drillbot::SLEEPING));
    // With an amount of 3 the wall is hit four times: the robot falls asleep after one hit more
    // than the amount.
    CHECK(hits == 4);
    meadow.seconds(2);
    CHECK(robot->state == Drillbot::SLEEPING);
    CHECK(robot->useHit(Tarrows->first()));
    CHECK(robot->wokenBy == Tarrows->first()->playerId);
    REQUIRE(meadow.reach(robot, Drillbot::WORKING, 1));
    meadow.seconds(0.2);
    CHECK(robot->useHit(Tarrows->first()));
    CHECK(robot->direction == Vec2i::RIGHT);
    REQUIRE(meadow.reach(robot, Drillbot::SLEEPING));
    // sleeptime is a share of the time between waves: were waves 100 seconds apart, 0.2 would give
    // 20 seconds. The tolerance leaves room for what has run off by the time the state is seen.
    double sleep = 0.2 * GameWorld->getTimeBetweenWaves("team1");
    CHECK(robot->remainingSleepTime == doctest::Approx(sleep).epsilon(0.05));
    CHECK(meadow.reach(robot, Drillbot::WORKING, sleep + 2));
}

TEST_CASE("a drillbot between unbreakable walls falls asleep, or walks to and fro with its upgrade") {
    for (bool turns : {false, true}) {
        Meadow meadow(hall(-3, 3));
        Meadow::set("turnaround", turns);
        Drillbot* robot = meadow.letGo();
        REQUIRE(meadow.reach(robot, Drillbot::WORKING));
        meadow.seconds(6);
        CHECK((robot->state == Drillbot::SLEEPING) == !turns);
        if (!turns) continue;
        int turnings = 0;
        // The direction is compared after every single step, because two turns between two looks
        // would cancel each other out.
        for (int i = 0; i < 60 * 20; ++i) {
            Vec2i before = robot->direction;
            meadow.steps(1);
            turnings += robot->direction != before;
        }
        // Two turns mean that the robot has been at one wall and come back from it. More than
        // eight would mean that it flips about instead of crossing the hall.
        CHECK(turnings >= 2);
        CHECK(turnings <= 8);
    }
}

TEST_CASE("a battle scares a drillbot until the wave is over, unless it is brave") {
    for (bool scared : {true, false}) {
        Meadow meadow(hall(-8, 8));
        // A robot that fell asleep at a wall couldn't show whether the battle scares it, so
        // turning around keeps it at work.
        Meadow::set("scared", scared), Meadow::set("turnaround", true);
        Drillbot* robot = meadow.letGo();
        REQUIRE(meadow.reach(robot, Drillbot::WORKING));
        meadow.seconds(1.5);
        Meadow::battle(true);
        meadow.seconds(1);
        CHECK(robot->state == (scared ? Drillbot::SCARED : Drillbot::WORKING));
        Meadow::battle(false);
        CHECK(meadow.reach(robot, Drillbot::WORKING, 2));
    }
}

TEST_CASE("a pause halts a drillbot, whatever it is doing") {
    using enum Drillbot::State;
    Meadow meadow;
    Drillbot* robot = meadow.carried<Drillbot>("drillbot", {0, 4});
    // One robot goes through all six states, so they stand in an order in which it can reach them.
    // The fall starts when it is let go, and sleep comes last, when its hits are used up.
    for (auto state : {CARRIED, FALLING, LANDING, SCARED, WORKING, SLEEPING}) {
        CAPTURE(int(state));
        if (state == FALLING) Quarry::letGo(robot);
        // On for the SCARED round alone. In the next round the same call ends the battle, so that
        // the robot can go back to work.
        Meadow::battle(state == SCARED);
        REQUIRE(meadow.reach(robot, state, 30));
        meadow.steps(3);
        Vec2 place = robot->globalPosition();
        double sleep = robot->remainingSleepTime;
        GameWorld->pause(true);
        meadow.seconds(60);
        CHECK(robot->state == state);
        CHECK(robot->remainingSleepTime == sleep);
        CHECK(robot->globalPosition().distanceTo(place) < 1);
        GameWorld->unpause();
    }
}

TEST_CASE("a press turns a drillbot that is up, wakes one at rest, and misses one in the air or in tow") {
    using enum Drillbot::State;
    Meadow meadow;
    // A long sleep, so that a robot which gets up in the last round was woken by the press and not
    // by its clock.
    Meadow::set("sleeptime", 0.9);
    Tarrow* tarrow = Tarrows->first();
    Drillbot* robot = meadow.carried<Drillbot>("drillbot", {0, 4});
    for (auto state : {CARRIED, FALLING, LANDING, WORKING, SCARED, SLEEPING}) {
        CAPTURE(int(state));
        if (state == FALLING) Quarry::letGo(robot);
        Meadow::battle(state == SCARED);
        REQUIRE(meadow.reach(robot, state, 30));
        Vec2i before = robot->direction;
        CHECK(robot->useHit(tarrow) == (state != CARRIED && state != FALLING));
        meadow.steps(2);
        // Of the four states in which a press is taken, two make the robot turn. In the other two,
        // SCARED and SLEEPING, the press sets it to work and must leave its direction alone.
        CHECK((robot->direction != before) == (state == LANDING || state == WORKING));
        if (state != SCARED && state != SLEEPING) continue;
        REQUIRE(meadow.reach(robot, WORKING, 2));
        // the battle isn't over, so the robot is still scared
        if (state == SCARED) CHECK(meadow.reach(robot, SCARED, 2));
    }
}

TEST_CASE("a drillbot goes on with its work after falling over a ledge or being carried off asleep") {
    using enum Drillbot::State;
    std::map<Vec2i, int> cells;
    // A tunnel of six cells leads left from the shaft, and a pit three cells deep opens in its
    // column -5. The robot sets out to the left, so it comes to the pit before the tunnel's end at
    // -6.
    for (int x = -6; x < 0; ++x) cells[{x, Quarry::DEEP}] = TILE_EMPTY;
    for (int y = 1; y < 4; ++y) cells[{-5, Quarry::DEEP + y}] = TILE_EMPTY;
    Meadow meadow(Quarry::field(cells));
    Meadow::set("sleeptime", 0.9);
    Drillbot* robot = meadow.letGo();
    for (auto state : {WORKING, FALLING, LANDING, WORKING, SLEEPING}) {
        CAPTURE(int(state));
        REQUIRE(meadow.reach(robot, state, 30));
    }
    CHECK(robot->globalPosition().y > Quarry::at({0, Quarry::DEEP + 2}).y);
    Tarrow* tarrow = Tarrows->first();
    tarrow->teleport(robot->globalPosition());
    meadow.steps(2);
    tarrow->attachCarry(robot);
    meadow.steps(2);
    REQUIRE(robot->state == CARRIED);
    Quarry::letGo(robot);
    REQUIRE(meadow.reach(robot, WORKING));
    Meadow::battle(true);
    REQUIRE(meadow.reach(robot, SCARED));
    Meadow::battle(false);
    REQUIRE(meadow.reach(robot, WORKING));
    // The extra second shows that the robot stays up after the battle and doesn't go back to the
    // sleep it was carried out of.
    meadow.seconds(1);
    CHECK(robot->state == WORKING);
}

TEST_CASE("a drillbot's snore comes from where it lies, and ends when it is woken") {
    Meadow meadow;
    Meadow::set("amount", 1), Meadow::set("drillstrength", 0.01), Meadow::set("sleeptime", 0.9);
    Drillbot* robot = meadow.letGo();
    REQUIRE(meadow.reach(robot, Drillbot::SLEEPING));
    auto snore = robot->child<Sound>("SleepSound");
    auto loudest = [&](int rowsAway) { // the loudest volume of its snoring, which rises and falls
        Tarrows->first()->teleport(Quarry::at({0, Quarry::DEEP - rowsAway}));
        double most = -100;
        for (int step = 0; step < 6 * 60; ++step) {
            meadow.steps(1);
            if (snore->isPlaying()) most = std::max(most, snore->volume());
        }
        return most;
    };
    double beside = loudest(1), near = loudest(6), far = loudest(12);
    CHECK(beside > -4);
    CHECK(near < beside - 3);
    CHECK(far < near - 6);
    Tarrows->first()->teleport(Quarry::at({0, Quarry::DEEP - 1}));
    // Snores come with gaps between them. The press has to fall into a snore that is sounding, or
    // the last check would pass without proving that the press ended it.
    for (int patience = 600; patience > 0 && !snore->isPlaying(); --patience) meadow.steps(1);
    CHECK(robot->useHit(Tarrows->first()));
    meadow.steps(2);
    CHECK_FALSE(snore->isPlaying());
}

TEST_CASE("a treat wakes one drillbot and makes it faster, but not the others") {
    Meadow meadow;
    Meadow::set("sleeptime", 0.9), Meadow::set("drillstrength", 0.01);
    Drillbot* other = meadow.letGo();
    Level->drops->networkFreeDrop(other->UID);
    Drillbot *first = meadow.letGo(), *second = meadow.letGo();
    REQUIRE(meadow.reach(first, Drillbot::SLEEPING, 20));
    second->teleport(Quarry::at({0, 2})); // the second robot is out of reach
    auto treat = meadow.carried<Carryable>("treat", {0, Quarry::DEEP - 1});
    // The treat is gone once it is eaten, so it is watched through a weak pointer, which then
    // turns false.
    Weak<Carryable> eaten = treat;
    Quarry::letGo(treat);
    meadow.seconds(1.5);
    CHECK_FALSE(eaten);
    CHECK(first->speed == 2);
    CHECK(second->speed == 1);
    CHECK(meadow.reach(first, Drillbot::WORKING, 2));
    CHECK(first->remainingBuffedHits > 0);
}

TEST_CASE("a drillbot that was fed is faster on all machines, and the one beside it isn't") {
    Diggers party(2);
    party.on(0);
    for (auto [key, value] : {std::pair("amount", 200), {"buffamount", 24}, {"buffstrength", 2}})
        Meadow::set(key, value);
    auto spawn = [&](const char* type, double x) {
        party.on(0);
        return Level->drops->networkSpawn({.type = type, .position = {x, -20}, .team = "team1"})->UID;
    };
    int fed = spawn("drillbot", 300), other = spawn("drillbot", 0);
    // Each machine has its own object for the same UID, so the robot is looked up on the machine
    // asked for. That machine stays current afterwards.
    auto robot = [&](size_t player, int uid) {
        party.on(player);
        auto found = as<Drillbot>(Level->drops->getDrop(uid));
        REQUIRE(found);
        return found;
    };
    for (int patience = 600; patience > 0 && robot(0, fed)->state != Drillbot::WORKING; --patience)
        party.steps(1);
    party.steps(90);
    CHECK(robot(0, other)->remainingHits == 200); // robots that don't come from a station have hits, too
    spawn("treat", robot(0, fed)->globalPosition().x - 10);
    party.steps(120);
    CHECK(robot(0, fed)->state == Drillbot::WORKING);
    for (size_t player : {0, 1, 2}) {
        CHECK(robot(player, fed)->speed == 2);
        CHECK(robot(player, other)->speed == 1);
    }
}

TEST_CASE("a treat grows in the drillbots' hangar once all of them are out") {
    Found cellar("drillbot", 1);
    for (size_t i : {0, 1})
        cellar.on(i), Base::set(".drillbot.headcount", 0), Base::set(".drillbot.plantgrowthtime", 0.1);
    double time = GameWorld->getTimeBetweenWaves("team1") * 0.1;
    // 0.9 of the growth time has passed at the first press and 0.9 + 0.2 = 1.1 at the second, so
    // the treat has to ripen in between.
    cellar.seconds(time * 0.9);
    CHECK_FALSE(cellar.at<DrillbotStation>(1)->useHit(Crew::tarrow(1)));
    cellar.seconds(time * 0.2);
    CHECK(cellar.at<DrillbotStation>(1)->useHit(Crew::tarrow(1)));
    cellar.steps(5);
    for (size_t i : {0, 1}) {
        CHECK_FALSE(cellar.at<DrillbotStation>(i)->hasPlant);
        auto drops = Level->drops->getAllDrops();
        REQUIRE(drops.size() == 1);
        CHECK(drops.begin()->second->type == "treat");
        CHECK(drops.begin()->second->isCarriedBy(Crew::tarrow(1)));
    }
}

TEST_CASE("the hangar hands out one drillbot after the other, and all machines and saves count alike") {
    Found cellar("drillbot", 1);
    cellar.on(0);
    Base::set(".drillbot.headcount", 2);
    cellar.steps(5);
    // Besides counting, this makes machine i the current one, which the tree() calls further down
    // in the loops rely on.
    auto robots = [&](size_t i) { return cellar.on(i), tree().group("team1-drillbots").size(); };
    CHECK(cellar.at<DrillbotStation>(1)->useHit(Crew::tarrow(1)));
    cellar.seconds(1);
    for (size_t i : {0, 1}) {
        CHECK(robots(i) == 1);
        CHECK(cellar.at<DrillbotStation>(i)->remainingDrillbots() == 1);
        CHECK(tree().first<Drillbot>("team1-drillbots")->isCarriedBy(Crew::tarrow(1)));
    }
    Dict saved = cellar.at<DrillbotStation>(0)->serialize();
    CHECK(cellar.at<DrillbotStation>(0)->useHit(Crew::tarrow(0)));
    cellar.seconds(1);
    for (size_t i : {0, 1}) {
        CHECK(robots(i) == 2);
        // A set drops duplicates, so it equals {1, 2} only if the two robots look different.
        std::set<int> looks;
        tree().each<Drillbot>("team1-drillbots", [&](Drillbot& each) { looks.insert(each.look); });
        CHECK(looks == std::set{1, 2});
        CHECK_FALSE(cellar.at<DrillbotStation>(i)->useHit(Crew::tarrow(i)));
    }
    // Both robots are still out in the world, yet the hangar must go by the count in the save,
    // which is 1.
    cellar.at<DrillbotStation>(0)->deserialize(saved);
    CHECK(cellar.at<DrillbotStation>(0)->remainingDrillbots() == 1);
}

TEST_CASE("all machines see a drillbot in the same state, and another team can't use it") {
    Diggers party(2);
    party.tellState(2, STAGE_TRANSITION);
    party.on(0);
    int uid = Level->drops->networkSpawn({.type = "drillbot", .position = {0, -30}, .team = "team1"})->UID;
    auto robot = [&](size_t player) { return party.on(player), as<Drillbot>(Level->drops->getDrop(uid)); };
    party.steps(60);
    party.tellState(2, LOADOUT_STAGE_SYNC);
    // Holds both clients against machine 0. Each robot(i) switches machines, so callers have to
    // choose one again before they use Level or net.
    auto agree = [&] {
        for (size_t i : {1, 2}) {
            REQUIRE(robot(i));
            CHECK(robot(i)->state == robot(0)->state);
            CHECK(robot(i)->direction == robot(0)->direction);
            CHECK(robot(i)->look == robot(0)->look);
        }
    };
    for (int second = 0; second < 6; ++second) party.steps(60), agree();
    robot(1)->useHit(Diggers::tarrow(1));
    party.steps(20);
    agree();
    // The team is changed on all three machines, so that machine 0, too, takes the player for one
    // of the other team.
    for (size_t i : {0, 1, 2}) party.on(i), Diggers::tarrow(2)->teamId = "team2";
    CHECK_FALSE(robot(2)->useHit(Diggers::tarrow(2)));
    auto before = (party.on(0), net().refused);
    party.on(2);
    Level->drops->networkUse(robot(2), "player3", 0); // sends the call that `useHit` has refused to send
    party.steps(20);
    party.on(0);
    CHECK(net().refused == before + 1);
    agree();
}

TEST_CASE("a client that presses while a drillbot gets up by itself still sees it wake the next time") {
    Diggers party(1);
    party.road->weather.delay = 0.1;
    party.on(0);
    Meadow::set("sleeptime", 1);
    int uid = Level->drops->networkSpawn({.type = "drillbot", .position = {0, -30}, .team = "team1"})->UID;
    auto robot = [&](size_t player) { return party.on(player), as<Drillbot>(Level->drops->getDrop(uid)); };
    auto untilItWorks = [&] {
        for (int patience = 600; patience > 0 && robot(0)->state != Drillbot::WORKING; --patience)
            party.steps(1);
    };
    auto sleepAndWake = [&] {
        for (auto step : {Drillbot::Step::Sleep, Drillbot::Step::WakeUp}) {
            DrillbotSynchronizer::tell(*robot(0), step);
            party.steps(12);
        }
    };
    untilItWorks();
    party.steps(60);
    sleepAndWake();
    untilItWorks();
    REQUIRE(robot(1)->state == Drillbot::SLEEPING); // the client hears later that the robot is up
    // The client presses a robot that it sees asleep but that is up already on machine 0. The
    // press has nothing left to wake there, and it mustn't make the client skip the next wake-up.
    CHECK(robot(1)->useHit(Diggers::tarrow(1)));
    party.steps(60);
    sleepAndWake();
    CHECK(robot(1)->child<AnimatedSprite>("Sprite")->animation() == "getup");
}

TEST_CASE("a player can make a drillbot walk, jump and drill down in its trial, by keys and by pad") {
    for (int device : {0, 1}) {
        tests::Game game;
        makeServices(game);
        GameWorld->init();
        auto trial = makeScene<DrillbotTrial>("content/gadgets/drillbot/DrillbotTrial");
        game.root()->add(trial);
        game.seconds(2);
        Drillbot* robot = trial->drillbot;
        REQUIRE(robot);
        double x = robot->globalPosition().x;
        game.press("ui_right", device);
        game.seconds(1);
        CHECK(robot->globalPosition().x > x + 20);
        game.release("ui_right", device);
        game.seconds(0.5);
        // Measured once the robot has come to rest, as two checks are compared with this height:
        // more than 8 units up soon after the tap, and more than 20 units down after the drilling.
        double y = robot->globalPosition().y;
        game.tap("ui_select", device);
        game.steps(12);
        CHECK(robot->globalPosition().y < y - 8);
        game.seconds(3);
        game.press("ui_select", device);
        game.seconds(8);
        CHECK(robot->globalPosition().y > y + 20);
    }
}
