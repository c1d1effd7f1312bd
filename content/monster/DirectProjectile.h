// A shot that flies straight at a point of the Kolv. Gadgets and turrets use it for bullets of their own.
//   shot->teamId = teamId, shot->damageSource = techId, shot->origin = position(), shot->target = aim;
//   shot->damage = 6, shot->speed = 100;
//   parent()->add(shot);
#pragma once
#include "content/monster/MonsterProjectile.h"

class DirectProjectile : public MonsterProjectile {
    NODE(DirectProjectile, MonsterProjectile)
public:
    Vec2 origin, target;
    bool add_to_projectile_group = true; // the wave waits for it
    std::string animationSuffix;         // of all its animations
    bool turns = true;                   // with its flight; else it is mirrored
    // Where to aim a shot of that speed at a monster: ahead of its flight, if its scene asks for that.
    static Vec2 meetingPoint(const Hittable& monster, Vec2 from, double speed);

    void kolvAbsorbsDamage() override { kolvAcceptsDamage(); }
    void onReady() override;
    void physicsStep(double dt) override;

protected:
    void turnBack() override { target = origin + (origin - position()); }
    void hurt(Hittable& monster) override;
    std::string animationNamed(const std::string& name) const override { return name + animationSuffix; }
    void animationEnded() override;
};
