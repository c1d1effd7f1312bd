// A rack of rockets behind a Kolv's shoulder. In a wave each press launches one, if possible at the strongest
// monster that no rocket flies to yet. Its place in the rack fills up again.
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
    bool active = false; // a wave is present

    bool canShoot() const { return armedSlot() >= 0 && tree().first(teamId + "-monster"); }
    int64_t findRocketTarget() const; // UID of the monster, or below 0
    std::vector<Rocket*> flying() const;

    bool executeBattle2() override; // returns false, so that other gadgets get the press, too
    std::string getBattleAbilityName() const override { return "upgrades.missile.abilityname"; }

    void mountedOn(Kolv& kolv) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    struct Slot {
        double restock = 0; // seconds until the place has a rocket again
        double delay = 0;   // seconds until its rocket begins to rise or sink
        double height = 0;  // how far the rocket has risen, 0 to 1
        Sprite* rocket = nullptr;
    };
    int armedSlot() const; // the first place with a rocket, or below 0
    double inTurn(int from, int to);
    void setCount(int number);
    void setStage(int stage);
    void setRechargeTime(double seconds);
    void setWave(bool isPresent);
    void shootRocket(int slot, int64_t rocketUID, int64_t targetUID);
    void setRocketTarget(int64_t rocketUID, int64_t targetUID);
    void retarget(int64_t rocketUID);

    int count = 0;
    std::array<Slot, MOST_ROCKETS> slots;
    std::vector<Weak<Rocket>> rockets; // launched ones; `flying` leaves out those that have ended
};
