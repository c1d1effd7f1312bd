// Achievements for a quick win, and for clearing the whole mine.
#include "content/map/Map.h"
#include "game/GameWorld.h"
#include "systems/achievements/AchievementWatcher.h"

// Achievement: the run is won within twenty minutes.
class SpeedyHuntWatcher : public AchievementWatcher {
    NODE(SpeedyHuntWatcher, AchievementWatcher)
public:
    void onEnter() override { Data->listen(this, "game.over"); }
    void propertyChanged(const std::string&, const Value&, const Value& result) override {
        constexpr double LONGEST_SECONDS = 20 * 60;
        if (result == "won" && GameWorld->runTime <= LONGEST_SECONDS) trigger();
    }
};
REGISTER(SpeedyHuntWatcher, c) {}

// Achievement: no tile is left that can be dug. Counting them takes a moment, so this is checked once a
// second.
class EmptyMineWatcher : public AchievementWatcher {
    NODE(EmptyMineWatcher, AchievementWatcher)
public:
    void frame(double dt) override {
        if ((cooldown -= dt) > 0) return;
        cooldown = 1;
        auto map = as<Map>(parent());
        if (map && map->getTileData().getRemainingMineableTileCount() == 0) trigger();
    }

private:
    double cooldown = 0;
};
REGISTER(EmptyMineWatcher, c) {}
