// An achievement for something that a player of this machine does often enough in one run.
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/achievements/AchievementWatcher.h"

class StatWatcher : public AchievementWatcher {
    NODE(StatWatcher, AchievementWatcher)
public:
    std::string stat;
    double least = 1;
    void frame(double) override {
        for (Tarrow* tarrow : Tarrows->local.getAll()) {
            auto count = GameWorld->achievementStats.find(tarrow->playerId + "." + stat);
            if (count != GameWorld->achievementStats.end() && count->second >= least) return trigger();
        }
    }
};
REGISTER(StatWatcher, c) { c.field("stat", &StatWatcher::stat).field("least", &StatWatcher::least); }
