// A run with the third Tarrow, the jumper: on foot, with blades, kicks from wall to wall, and loads on
// chains.
#include "tests/play/Run.h"

TEST_CASE("a jumper buys its first upgrade within three minutes") {
    Run run(2);
    run.startRun("regular-small", 1, "tarrow3");
    Robot robot;
    run.until(3 * 60, {&robot});
    INFO(robot.diary.line());
    CHECK(!robot.diary.purchases.empty());
}
