// One gun of a pair: it shoots at the nearest monster on its side of the Kolv. The host chooses each target.
// All peers fire the same shots at it, but only the host's do damage.
#pragma once
#include "content/kolv/Foes.h"
#include "engine/math/Random.h"
#include "engine/scene/Node2D.h"
#include "game/Listeners.h"

class AnimatedSprite;

class MachineGunTurret : public Node2D, public LossListener {
    NODE(MachineGunTurret, Node2D)
public:
    // ---- set before the node enters the tree ----
    std::string teamId;
    bool left = false;
    // x in the world: the left gun shoots at monsters up to here, the right one from here on.
    double thresholdX = 0;

    double shotCooldown = 0;
    Weak<Hittable> target;
    bool canTarget(const Hittable& monster) const;
    void setTarget(int64_t monsterUID);

    void onGameLost() override { lost = true; }
    void onEnter() override { join(teamId + "-turrets"); }
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void findTarget();
    void shoot();
    void setBarrelSize(int size);
    AnimatedSprite* gun = nullptr;
    std::string barrelSize = "0"; // end of its animations' names
    Random dice;                  // seeded anew for each target, so that the shots of all peers spray alike
    bool lost = false;
};
