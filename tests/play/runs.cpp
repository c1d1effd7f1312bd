// Robots play whole runs, from the title to the end. They see and press what players do.
#include "game/GameWorld.h"
#include "systems/data/Data.h"
#include "tests/play/Run.h"
#include <atomic>
#include <thread>

// Programs share nothing, so each mine is played in a thread of its own.
TEST_CASE("a player who digs, buys and fights brings the relic home from at least four of five mines") {
    std::vector<std::thread> mines;
    std::atomic<int> won = 0, finds = 0; // `finds`: gadgets and supplements that players have got from finds
    for (uint64_t seed = 1; seed <= 5; ++seed)
        mines.emplace_back([seed, &won, &finds] {
            Run run(seed);
            Robot robot;
            // The time is in seconds, so a robot has 45 minutes of play to bring the relic home.
            run.until(45 * 60, {&robot});
            if (GameWorld->won)
                ++won;
            else
                MESSAGE("mine ", seed, ": ", robot.diary.line());
            // A bought id may have no record among the upgrades. `find` then gives null, and the
            // id isn't counted.
            finds += std::ranges::count_if(GameWorld->boughtUpgrades, [](auto& id) {
                auto record = Data->find(Data->upgrades, plainOf(id));
                return record && (record->type == "gadget" || record->type == "supplement");
            });
        });
    // The threads hold the counters by reference, so all of them must end before the counts are
    // read and the function returns. Destroying a std::thread that hasn't been joined would also
    // end the whole program.
    for (auto& mine : mines) mine.join();
    CHECK(won >= 4);
    CHECK(finds > 0);
}

TEST_CASE("the fourth Tarrow brings the relic home from most mines, the jumper from some") {
    std::atomic<int> withArms = 0, onFoot = 0;
    std::vector<std::thread> mines;
    // The first entry spells out the tuple type, so the second can be a bare brace list. The
    // threads copy the pointer to the counter, because the loop variables are gone before the
    // threads end.
    for (auto [tarrowId, won, runs] : {std::tuple("tarrow4", &withArms, 3u), {"tarrow3", &onFoot, 5u}})
        for (uint64_t seed = 1; seed <= runs; ++seed)
            mines.emplace_back([tarrowId, won, seed] {
                Run run(seed);
                run.startRun("regular-small", 1, tarrowId);
                Robot robot;
                run.until(30 * 60, {&robot});
                *won += GameWorld->won;
            });
    for (auto& mine : mines) mine.join();
    CHECK(withArms >= 2);
    CHECK(onFoot >= 1);
}

TEST_CASE("a sphere shooter buys its first upgrade within five minutes in most mines") {
    std::vector<std::thread> mines;
    std::atomic<int> bought = 0;
    for (uint64_t seed = 1; seed <= 3; ++seed)
        mines.emplace_back([seed, &bought] {
            Run run(seed);
            run.startRun("regular-small", 1, "tarrow2");
            Robot robot;
            run.until(5 * 60, {&robot});
            // Adds one for a mine with any purchase, however many there were: five purchases in
            // one mine still count as 1.
            bought += !robot.diary.purchases.empty();
        });
    for (auto& mine : mines) mine.join();
    CHECK(bought >= 2);
}

TEST_CASE("a player who stays in the mine loses the Kolv") {
    Run run(1);
    Robot robot(Robot::Plan::Hide);
    run.until(15 * 60, {&robot});
    INFO(robot.diary.line());
    CHECK(GameWorld->lost);
}

TEST_CASE("half an hour of play in a larger mine leaves no used-up objects behind") {
    Run run(1);
    run.startRun("regular-medium");
    Robot robot;
    // Counts the root and all nodes below it, except nodes named "Map" and whatever hangs beneath
    // them.
    auto nodes = [] {
        int count = 0;
        auto walk = [&](auto& walk, const Node& node) -> void {
            ++count;
            for (auto& child : node.children())
                if (child->name() != "Map") walk(walk, *child);
        };
        walk(walk, *tree().root());
        return count;
    };
    // Both counts are taken outside a wave, or living monsters would add to them. `isDone` ends
    // the waiting if the run is over while the flag is still set, and the last five seconds give
    // leftovers time to vanish.
    auto playUntilPeace = [&](double minutes) {
        run.until(minutes * 60, {&robot});
        while (Data->flag("team1.monsters.wavepresent") && !robot.isDone()) run.until(1, {&robot});
        run.until(5, {&robot});
    };
    playUntilPeace(5);
    int early = nodes();
    playUntilPeace(25);
    INFO(robot.diary.line());
    // thousands of tiles, drops, shots and monsters have come and gone meanwhile
    CHECK(nodes() < early + 200);
}
