// A rack of drones at the Kolv, which carry loose ore home. For the night a team can buy one of two
// abilities: a grid of battle drones that come out by themselves, or parasites that a player sets free. A
// unit of water brings more and better battle drones or parasites for one wave.
#pragma once
#include "content/gadgets/PrimaryGadget.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;
class DroneDispatcher;
class Sprite;
class WaveDrone;

class DroneYard : public PrimaryGadget, public Saveable {
    NODE(DroneYard, PrimaryGadget)
public:
    enum class Ability : uint8_t { NOTHING, BATTLEGRID, PARASITES };

    bool canOvercharge() const override;
    void overcharge() override;
    bool executeBattle1() override;
    std::string getBattleAbilityName() const override { return "upgrades.droneyardparasites.title"; }
    void remove() override;

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    int moreDrones() const; // how many battle drones or parasites an overcharge adds
    int droneCount() const; // how many drones come in one wave, or in one launch of parasites

    void setDroneSpeed(double speed);
    void showCount(int drones);
    void showOvercharge(bool on);
    void setAbility(int learned, int before);
    void setUses(int uses, int before);
    void changeWave(bool isPresent, bool wasPresent);

    void releaseGridDrone(int64_t seed); // called on every peer, like releaseParasites
    void releaseParasites(int count);
    void leaveNest();
    void launch(WaveDrone& drone);
    void sendParasites(int count);
    void spreadGrid();
    void chooseTarget();

    Ability ability = Ability::NOTHING;
    double cooldown = 0;            // seconds until the next drone leaves or gets a target
    std::vector<int64_t> inTheNest; // seeds of the drones that are about to leave
    DroneDispatcher* dispatcher = nullptr;
    Sprite* rack = nullptr;
    AnimatedSprite *nest = nullptr, *glow = nullptr;
};
