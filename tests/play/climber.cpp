// Whole runs on foot: with blades, kicks from wall to wall, and what hangs on chains.
#include "game/GameWorld.h"
#include "tests/play/Run.h"
#include <atomic>
#include <thread>

TEST_CASE("blades bring enough home for an upgrade within three minutes") {
    Run run(1);
    run.startRun("regular-small", 1, "tarrow3");
    Robot robot;
    run.until(3 * 60, {&robot});
    INFO(robot.diary.line());
    CHECK(!robot.diary.purchases.empty());
}

TEST_CASE("on foot the relic comes home from most small mines") {
    // The threads add to this count at the same time, so it has to be atomic.
    std::atomic<int> won = 0;
    std::vector<std::thread> mines;
    for (uint64_t seed = 1; seed <= 3; ++seed)
        mines.emplace_back([seed, &won] {
            Run run(seed);
            run.startRun("regular-small", 1, "tarrow3");
            Robot robot;
            // Ends early once the run is decided. A run that is still open after 45 minutes of its
            // clock doesn't count as won.
            run.until(45 * 60, {&robot});
            MESSAGE(robot.diary.line());
            won += GameWorld->won;
        });
    // Join before the count is read, and before the vector goes: destroying a thread that is still
    // joinable ends the program.
    for (auto& mine : mines) mine.join();
    CHECK(won >= 2);
}
