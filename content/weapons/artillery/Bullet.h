// The shot of a machine gun: a bullet, or with an upgrade a small rocket that finds its target by itself.
#pragma once
#include "content/kolv/Foes.h"
#include "engine/math/Random.h"
#include "engine/physics/Area.h"

class BulletSmoke;
class Particles;
class RayCastGuide;
class SoundPlayer;
class Sprite;

class Bullet : public Area {
    NODE(Bullet, Area)
public:
    std::string teamId;
    int64_t s = -1; // seed, so that the shot wobbles alike on all peers
    Vec2 velocity;
    bool isActive = true; // true until something stops it
    bool isHoming = false;
    Signal<Hittable*, std::string, double, double> hitMonster;
    void fire(double initialVelocity); // call this once it is in the world; rotation 0 flies straight up

    void onBuilt() override;
    void onEnter() override;
    void onLeave() override;
    void physicsStep(double dt) override;

private:
    void becomeRocket();
    void wobble();
    double steer(double dt); // returns the factor for its speed, which is 2 in a turn
    void touch(Area* area);
    void leaveImpact();
    double strength(std::string_view key) const;

    Sprite *sprite = nullptr, *flame = nullptr;
    Particles* sparks = nullptr;
    RayCastGuide* guides = nullptr;
    Weak<BulletSmoke> smoke;
    Random random;
    size_t trailLength = 10;
};
