// An achievement for a release that delays the next wave by at least half of the time between two waves. The
// first release of a run doesn't count.
#include "game/Owned.h"
#include "systems/achievements/AchievementWatcher.h"
#include "systems/data/Data.h"

class RepellentWatcher : public AchievementWatcher {
    NODE(RepellentWatcher, AchievementWatcher)
public:
    void onEnter() override {
        Data->follow(this, as<Owned>(parent())->teamId + ".repellent.delayedcycles",
                     &RepellentWatcher::compare);
    }

private:
    void compare(double cycles, double before) {
        constexpr double ENOUGH_CYCLES = 0.5, ROUNDING = 1e-6;
        if (before > 0 && cycles - before >= ENOUGH_CYCLES - ROUNDING) trigger();
    }
};
REGISTER(RepellentWatcher, c) {}
