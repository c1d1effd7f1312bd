// A rack of drones in the Kolv's hall. By day they haul home what lies loose in the mine. For the night a
// team may teach it one thing: a grid of battle drones that comes out by itself, or parasites that a player
// lets loose. For a unit of water more of them come in that wave, and better ones.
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
    int moreDrones() const; // that an overcharge adds
    int droneCount() const; // of a wave, or of a launch

    void setDroneSpeed(double speed);
    void showCount(int drones);
    void showOvercharge(bool on);
    void setAbility(int learned, int before);
    void setUses(int uses, int before);
    void changeWave(bool isPresent, bool wasPresent);

    void releaseGridDrone(int64_t seed); // on every peer, like the next
    void releaseParasites(int count);
    void leaveNest();
    void launch(WaveDrone& drone);
    void sendParasites(int count);
    void spreadGrid();
    void chooseTarget();

    Ability ability = Ability::NOTHING;
    double cooldown = 0;            // seconds until the next drone leaves, or gets its target
    std::vector<int64_t> inTheNest; // seeds of those on their way out
    DroneDispatcher* dispatcher = nullptr;
    Sprite* rack = nullptr;
    AnimatedSprite *nest = nullptr, *glow = nullptr;
};
