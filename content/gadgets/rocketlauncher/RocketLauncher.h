// A rack of rockets that looks over a Kolv's shoulder. In a wave each press sends one after whoever has the
// most to lose; its place in the rack fills up again.
#pragma once
#include "content/kolv/Battle.h"
#include "content/kolv/Mounted.h"
#include "content/monster/Monster.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"
#include <array>

class Rocket;
class Sprite;

class RocketLauncher : public Node2D, public Owned, public Mounted, public BattleAbility, public Saveable {
    NODE(RocketLauncher, Node2D)
public:
    static constexpr int MOST_ROCKETS = 10;
    bool active = false; // a wave is on

    bool can_shoot() const { return armedSlot() >= 0 && tree().first(teamId + "-monster"); }
    int64_t findRocketTarget() const; // the monster's id; below 0 if there is none to hit
    std::vector<Rocket*> flying() const;

    bool executeBattle2() override; // leaves the press to others as well
    std::string getBattleAbilityName() const override { return "upgrades.missile.abilityname"; }

    void mountedOn(Kolv& kolv) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    struct Slot {
        double restock = 0; // seconds until it is armed
        double delay = 0;   // until its rocket begins to move
        double height = 0;  // of the rocket, from 0 to 1
        Sprite* rocket = nullptr;
    };
    int armedSlot() const; // the first, below 0 if there is none
    double inTurn(int from, int to);
    void setCount(int number);
    void setStage(int stage);
    void setRechargeTime(double seconds);
    void setWave(bool isPresent);
    void shoot_rocket(int slot, int64_t rocketUID, int64_t targetUID);
    void setRocketTarget(int64_t rocketUID, int64_t targetUID);
    void retarget(int64_t rocketUID);

    int count = 0;
    std::array<Slot, MOST_ROCKETS> slots;
    std::vector<Weak<Rocket>> rockets; // in the air
};
