// A saw that patrols over the hull. It rises toward monsters that are near, and stays with them while it
// cuts.
#pragma once
#include "content/weapons/SecondaryWeapon.h"

class AnimatedSprite;
class Area;
class Particles;

class Chainsaw : public SecondaryWeapon {
    NODE(Chainsaw, SecondaryWeapon)
public:
    double minProgress = 0.05, maxProgress = 0.95; // the part of the rail that it patrols, as shares
    bool isHeld = false; // the host's saw has monsters near it: all copies stay there, too
    bool goesRight = true;
    double cooldown = 0; // seconds until it moves and cuts, at the start and after a turn
    int stage = 1;

    void init(CupolaPath* path) override;
    void start() override;
    void stop() override;
    void fight(double dt) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void setStage(int number);
    void setDouble(bool on);
    void onAnimationEnd();
    void patrol(double dt);
    void saw(const std::vector<Hittable*>& caught, double dt);
    void changeDirection();
    void raise(double height, double share);
    std::vector<Hittable*> inside(const Area& area) const;

    AnimatedSprite* sprite = nullptr;
    Area *teeth = nullptr, *feeler = nullptr;
    Particles* chips = nullptr;
    Weak<CupolaPath> rail;
};
