// Achievements for the state of a Kolv: its health, its shield and its stores.
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "systems/Utils.h"
#include "systems/achievements/AchievementWatcher.h"
#include "systems/network/Network.h"

namespace {
double healthShare(const std::string& team) {
    return Data->real(team, ".kolv.health") / std::max(Data->real(team, ".kolv.maxhealth"), 1.0);
}
} // namespace

// Achievement: a wave is survived with hardly any health left.
class LowHealthWatcher : public AchievementWatcher {
    NODE(LowHealthWatcher, AchievementWatcher)
public:
    void onEnter() override { Data->listen(this, as<Kolv>(parent())->teamId + ".monsters.cycle"); }
    void propertyChanged(const std::string&, const Value&, const Value&) override {
        if (!SaveGame->currentLoadingSavegame && healthShare(as<Kolv>(parent())->teamId) <= 0.01) trigger();
    }
};
REGISTER(LowHealthWatcher, c) {}

// Achievement: a player picks something up while the Kolv has hardly any health left.
class RescueWatcher : public AchievementWatcher {
    NODE(RescueWatcher, AchievementWatcher)
public:
    void onEnter() override {
        if (Level->drops) Level->drops->dropPickedUp.connect(this, &RescueWatcher::pickedUp);
    }

private:
    void pickedUp(Carryable*, Tarrow* tarrow) {
        const std::string& team = as<Kolv>(parent())->teamId;
        if (tarrow && tarrow->teamId == team && healthShare(team) <= 0.1) trigger();
    }
};
REGISTER(RescueWatcher, c) {}

// Achievement: a team with a player on this machine has eight pieces of sand in store.
class CobaltStackWatcher : public AchievementWatcher {
    NODE(CobaltStackWatcher, AchievementWatcher)
public:
    void onEnter() override {
        for (auto& team : Utils::getLocalTeams(Network->peerId()))
            Data->listen(this, team + ".inventory.sand");
    }
    void propertyChanged(const std::string&, const Value&, const Value& stock) override {
        if (stock.real() >= 8) trigger();
    }
};
REGISTER(CobaltStackWatcher, c) {}

class StrongShieldWatcher : public AchievementWatcher {
    NODE(StrongShieldWatcher, AchievementWatcher)
public:
    void onEnter() override {
        team = ancestor<Kolv>()->teamId;
        for (auto key : KEYS) Data->listen(this, team + key);
    }
    void propertyChanged(const std::string&, const Value&, const Value&) override {
        double strength = 0;
        for (auto key : KEYS) strength += Data->ofOr(team, key, 0).real();
        if (strength >= 200) trigger();
    }

private:
    static constexpr const char* KEYS[] = {".shield.strength", ".shield.additionalstrength"};
    std::string team;
};
REGISTER(StrongShieldWatcher, c) {}
