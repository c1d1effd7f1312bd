// An achievement for a fruit whose effect lasts for three quarters of the time between two waves.
#include "content/gadgets/orchard/Orchard.h"
#include "content/tarrow/Tarrow.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/achievements/AchievementWatcher.h"

class OrchardWatcher : public AchievementWatcher {
    NODE(OrchardWatcher, AchievementWatcher)
public:
    void onEnter() override {
        const std::string& teamId = as<Orchard>(parent())->teamId;
        for (Tarrow* tarrow : Tarrows->local.getAllFromTeam(teamId))
            Data->follow(this, tarrow->playerId + ".orchard.remainingbuffduration", &OrchardWatcher::compare,
                         teamId);
    }

private:
    void compare(std::string teamId, double left) {
        if (left >= 0.74 * GameWorld->getTimeBetweenWaves(teamId)) trigger();
    }
};
REGISTER(OrchardWatcher, c) {}
