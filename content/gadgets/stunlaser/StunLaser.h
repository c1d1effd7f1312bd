// A lamp on the hull that holds the most urgent monster with its beam, until it has burnt out and cools down.
// Around the beam's end a bubble may stun whoever stands close by.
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
    double animatingCountdown = 0; // seconds until it is ready, after its start and each cooldown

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
    double missedFor = 0; // seconds since the beam last met somebody
    double charge = 0;    // what the gauge shows, from 0 to 1
    AnimatedSprite *sprite = nullptr, *hitEffect = nullptr;
    Sprite *gauge = nullptr, *bubble = nullptr;
    Line* beam = nullptr;
    RayNode* ray = nullptr;
    Area* hitArea = nullptr;
    Particles *sparks = nullptr, *smoke = nullptr;
};
