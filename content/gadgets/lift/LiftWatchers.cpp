// Achievements: 80 things in a lift at once, and 200 drops taken by the orbs in one run.
#include "content/gadgets/lift/Lift.h"
#include "game/GameWorld.h"
#include "systems/achievements/AchievementWatcher.h"

class LiftJamWatcher : public AchievementWatcher {
    NODE(LiftJamWatcher, AchievementWatcher)
public:
    void frame(double) override {
        if (as<Lift>(parent())->liftedRigids().size() >= 80) trigger();
    }
};
REGISTER(LiftJamWatcher, c) {}

class LiftTransportWatcher : public AchievementWatcher {
    NODE(LiftTransportWatcher, AchievementWatcher)
public:
    void frame(double) override {
        auto carried = GameWorld->runStats.find(as<Lift>(parent())->teamId + ".lift_carried_drops");
        if (carried != GameWorld->runStats.end() && carried->second.real() >= 200) trigger();
    }
};
REGISTER(LiftTransportWatcher, c) {}
