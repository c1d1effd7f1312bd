// Achievements for flying: speed, depth, distance, load and timing.
#include "content/tarrow/Tarrow.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/Const.h"
#include "systems/achievements/AchievementWatcher.h"

class TarrowWatcher : public AchievementWatcher {
    NODE(TarrowWatcher, AchievementWatcher)
protected:
    const Tarrow& tarrow() const { return *as<Tarrow>(parent()); }
};
REGISTER(TarrowWatcher, c) {}

class SpeedWatcher : public TarrowWatcher {
    NODE(SpeedWatcher, TarrowWatcher)
public:
    void frame(double) override {
        if (tarrow().move.length() >= 200) trigger();
    }
};
REGISTER(SpeedWatcher, c) {}

class DepthWatcher : public TarrowWatcher {
    NODE(DepthWatcher, TarrowWatcher)
public:
    void frame(double) override {
        constexpr double DEPTH_CELLS = 100;
        if (tarrow().position().y >= Const::TILE_OFFSET.y + DEPTH_CELLS * GameWorldService::TILE_SIZE)
            trigger();
    }
};
REGISTER(DepthWatcher, c) {}

// Achievement: a player flies half a marathon in one run.
class MarathonWatcher : public AchievementWatcher {
    NODE(MarathonWatcher, AchievementWatcher)
public:
    void frame(double) override {
        for (Tarrow* tarrow : Tarrows->local.getAll()) {
            auto way = GameWorld->achievementStats.find(tarrow->playerId + ".travelledDistance");
            if (way != GameWorld->achievementStats.end() && way->second * Const::PixelPerKilometer >= 21.097)
                return trigger();
        }
    }
};
REGISTER(MarathonWatcher, c) {}

// Achievement: a player comes home with at least twenty pieces on the lines.
class ShoppingWatcher : public TarrowWatcher {
    NODE(ShoppingWatcher, TarrowWatcher)
public:
    void onEnter() override { Data->listen(this, tarrow().teamId + ".event.tarrows.insidekolv"); }
    void propertyChanged(const std::string&, const Value&, const Value&) override {
        if (tarrow().isInsideKolv && tarrow().carriedCarryables.size() >= 20) trigger();
    }
};
REGISTER(ShoppingWatcher, c) {}

// Achievement: a player of the team enters the Kolv at most a second before or after the monsters come. An
// entry after they came counts only if nobody had entered in the 20 seconds before it.
class TimelyWatcher : public TarrowWatcher {
    NODE(TimelyWatcher, TarrowWatcher)
public:
    void onEnter() override {
        for (auto key : {".monsters.wavepresent", ".event.tarrows.insidekolv"})
            Data->listen(this, tarrow().teamId + key);
    }
    void propertyChanged(const std::string& key, const Value&, const Value& begins) override {
        constexpr double LEAST_SECONDS_BETWEEN_ENTRIES = 20, MOST_SECONDS_APART = 1;
        if (SaveGame->currentLoadingSavegame || !begins) return;
        double now = GameWorld->runTime;
        if (key.ends_with("wavepresent"))
            waveCame = now;
        else if (now - std::exchange(entered, now) < LEAST_SECONDS_BETWEEN_ENTRIES)
            return;
        if (std::abs(waveCame - entered) <= MOST_SECONDS_APART) trigger();
    }

private:
    double waveCame = -2000, entered = -1000; // seconds of the run; at first far apart
};
REGISTER(TimelyWatcher, c) {}
