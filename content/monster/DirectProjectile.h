// A shot that flies straight to its target. Monsters fire it at the Kolv, gadgets and turrets at monsters.
//   shot->teamId = teamId, shot->damageSource = techId, shot->origin = position(), shot->target = aim;
//   shot->damage = 6, shot->speed = 100;
//   parent()->add(shot);
#pragma once
#include "content/monster/MonsterProjectile.h"

class DirectProjectile : public MonsterProjectile {
    NODE(DirectProjectile, MonsterProjectile)
public:
    Vec2 origin, target;
    bool addToProjectileGroup = true; // true: the wave doesn't end while it flies, and gadgets can destroy it
    std::string animationSuffix;      // added to the names of all its animations
    bool turns = true;                // true: the picture points along the flight; false: it is only mirrored
    // The point at which to aim a shot of the given speed. It lies ahead of a moving monster whose scene sets
    // `autoAimShouldLeadShot`.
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
