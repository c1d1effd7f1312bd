// A lamp on the hull whose beam holds the most urgent monster. After a while the lamp has to cool down.
// A bubble around the beam's end may stun other monsters near it.
#pragma once
#include "content/weapons/SecondaryWeapon.h"

class AnimatedSprite;
class Area;
class Line;
class Monster;
class Particles;
class RayNode;
class Sprite;

class StunLaser : public SecondaryWeapon {
    NODE(StunLaser, SecondaryWeapon)
public:
    double remainingFireTime = 0, remainingCooldown = 0;
    // Seconds left of the animation that plays at the beginning of a fight and after each cooldown. The laser
    // can't fire before its end.
    double animatingCountdown = 0;

    bool canTarget(const Hittable& monster) const;

    void start() override;
    void stop() override;
    void fight(double dt) override;
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void setStage(int number);
    void setFireTime(double now, double before);
    void setStunArea(double radius);
    void findTarget();
    void aim(double dt);
    void shootAhead(double dt);
    void fire(Monster& monster, double dt);
    void stunAround(Vec2 end, double stun, double dt);
    void stopFire();
    void startCooldown();
    void wake(double seconds);
    void tellPeers();
    void showState(double dt);

    std::string stage = "1";
    double missedFor = 0; // seconds since the beam last met a monster
    double charge = 0;    // shown level of the gauge, 0 to 1
    AnimatedSprite *sprite = nullptr, *hitEffect = nullptr;
    Sprite *gauge = nullptr, *bubble = nullptr;
    Line* beam = nullptr;
    RayNode* ray = nullptr;
    Area* hitArea = nullptr;
    Particles *sparks = nullptr, *smoke = nullptr;
};
