#include "content/drop/egg/Egg.h"
#include "game/Tarrows.h"
#include "systems/achievements/AchievementWatcher.h"

// Achievement: a player is at home while an egg is broken, and so meets a new pet.
class EggWatcher : public AchievementWatcher {
    NODE(EggWatcher, AchievementWatcher)
public:
    void frame(double) override {
        auto egg = as<Egg>(parent());
        if (egg->phase == Egg::Phase::Broken && Tarrows->oneInsideKolv(egg->teamId())) trigger();
    }
};
REGISTER(EggWatcher, c) {}
