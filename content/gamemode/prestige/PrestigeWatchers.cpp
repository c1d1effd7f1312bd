// Achievements for points: many in one wave, a high factor, and many in a run that is won.
#include "game/SaveGame.h"
#include "systems/achievements/AchievementWatcher.h"

// Turns changes in the shared data of team1 into achievements. Each watcher listens to one key
// from onEnter() on and judges the new value in propertyChanged(). Those for the gain and the
// factor ignore changes while a saved game is loading, so that restoring a good run does not count
// as earning it.
class ChunkWatcher : public AchievementWatcher {
    NODE(ChunkWatcher, AchievementWatcher)
public:
    void onEnter() override { Data->listen(this, "team1.prestige.score"); }
    void propertyChanged(const std::string&, const Value& before, const Value& now) override {
        if (!SaveGame->currentLoadingSavegame && now.real() - before.real() >= 200) trigger();
    }
};
REGISTER(ChunkWatcher, c) {}

class MultiplierWatcher : public AchievementWatcher {
    NODE(MultiplierWatcher, AchievementWatcher)
public:
    void onEnter() override { Data->listen(this, "team1.prestige.multiplier"); }
    void propertyChanged(const std::string&, const Value&, const Value& now) override {
        if (!SaveGame->currentLoadingSavegame && now.real() >= 10) trigger();
    }
};
REGISTER(MultiplierWatcher, c) {}

class PrestigeWinWatcher : public AchievementWatcher {
    NODE(PrestigeWinWatcher, AchievementWatcher)
public:
    void onEnter() override { Data->listen(this, "game.over"); }
    void propertyChanged(const std::string&, const Value&, const Value& result) override {
        // The score is read when the result arrives, so the last points must be written before
        // "game.over".
        if (result == "won" && Data->ofOr("team1.prestige.score", 0).real() >= 1000) trigger();
    }
};
REGISTER(PrestigeWinWatcher, c) {}
