// A small gun that slides over the hull. It picks a monster that it can aim at after a short slide.
#pragma once
#include "content/weapons/SecondaryWeapon.h"
#include "engine/math/Random.h"

class AnimatedSprite;

class AutoCannon : public SecondaryWeapon {
    NODE(AutoCannon, SecondaryWeapon)
public:
    double shotCooldown = 0;

    void start() override;
    void stop() override;
    void fight(double dt) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;

private:
    void setStyle(int number);
    void onStopped();
    void shoot();
    void fire();

    std::string cannonStyle = "0"; // number of the picture: 0 to 2
    Random dice;                   // seeded anew for each target, so that the shots of all peers spray alike
    int64_t aimedAt = 0;
    double looking = 0; // seconds until it turns to the new target
    AnimatedSprite* sprite = nullptr;
};
