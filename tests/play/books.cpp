// Whole runs with the books kept beside them: nothing that players have dug out may be lost.
#include "game/GameWorld.h"
#include "tests/play/Run.h"
#include "tests/play/robot/Ledger.h"
#include <mutex>
#include <thread>

TEST_CASE("players who tow all they can and sit down at once lose nothing") {
    constexpr double MINUTES = 15;
    std::vector<std::thread> runs;
    std::mutex oneByOne;
    Ids findings;
    for (uint64_t kind = 1; kind <= 4; ++kind)
        runs.emplace_back([&, kind] {
            Run run(kind);
            std::string number = std::to_string(kind);
            run.startRun("regular-small", 1, "tarrow" + number, "kolv" + number);
            Ledger ledger;
            Robot robot;
            robot.isHasty = true;
            robot.leastLoad = 8;
            while (!GameWorld->gameover && GameWorld->runTime < MINUTES * 60) {
                robot.play();
                run.steps(1);
                if (GameWorld->runTime > 0) ledger.look();
            }
            // All threads add to the same list, so they take turns. The runs themselves go on side
            // by side, and the list is read only after all threads have joined.
            std::lock_guard lock(oneByOne);
            for (auto& finding : ledger.findings) findings.push_back("tarrow" + number + ": " + finding);
        });
    for (auto& run : runs) run.join();
    CHECK(findings == Ids());
}
