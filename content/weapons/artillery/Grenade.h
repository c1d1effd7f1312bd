// The mortar's grenade. It bursts on the ground. A monster that it touches only starts its fuse, so that it
// flies on into the crowd.
//   grenade->teamId = teamId, grenade->setRotation(aim);   // 0 points straight up
//   Battlefield::add(grenade);
//   grenade->fire(250);                                    // pixels a second
#pragma once
#include "content/kolv/Foes.h"
#include "engine/physics/Area.h"

class BulletSmoke;
class Sound;
class Sprite;
class Timer;

class Grenade : public Area {
    NODE(Grenade, Area)
public:
    std::string teamId;
    Vec2 velocity;
    bool fullEffect = true; // false for later grenades of a volley, which are quieter
    bool exploded = false, fuseStarted = false;
    Signal<Hittable*, std::string, double, double> hitMonster;
    void fire(double initialVelocity);

    void onBuilt() override;
    void onEnter() override;
    void onLeave() override;
    void physicsStep(double dt) override;

private:
    void touch(Area* area);
    void explode();
    void burst();
    void throwDebris(double scale);
    void playImpact();
    void hurtMonsters();
    Sound* whistle() const;
    Vec2 collisionPoint() const;
    double strength(std::string_view key) const; // a property of the team
    bool has(std::string_view upgrade) const;

    Sprite* sprite = nullptr;
    Area* blast = nullptr;
    Timer* fuse = nullptr;
    Weak<BulletSmoke> smoke;
    Weak<Area> directlyHitBody;
    int size = 0;
    double aliveTime = 0, radius = 0;
};
