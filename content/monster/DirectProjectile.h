// A shot that flies straight at a point of the Kolv. What the Kolv throws back flies on against monsters.
//   shot->teamId = teamId, shot->damageSource = techId, shot->origin = position(), shot->target = aim;
//   shot->damage = 6, shot->speed = 100;
//   parent()->add(shot);
#pragma once
#include "content/kolv/Foes.h"
#include "engine/physics/Area.h"

class AnimatedSprite;

class DirectProjectile : public Area, public Attacker {
    NODE(DirectProjectile, Area)
public:
    std::string teamId; // whose Kolv it is meant for
    Vec2 origin, target;
    int damage = 0;
    double speed = 0;
    bool reflectable = true; // by weapons
    bool flying = true;
    void deactivate(); // it bursts

    void kolvAcceptsDamage() override;
    void kolvAbsorbsDamage() override { kolvAcceptsDamage(); }
    void kolvReflectsDamage(double returnedDamage = 0, double returnedSpeed = 1, double damageModifier = 1, double duration = 0) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void arrive();
    void setToDamageMonsters();
    void touch(Area* area);
    void animationEnded();
    AnimatedSprite* sprite = nullptr;
};
