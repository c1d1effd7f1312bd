// The blast at the tip of a sword. The sword's own code handles its hits, like those of the blade.
#pragma once
#include "content/shared/explosions/Explosion.h"

class PrimaryWeapon;

class SwordBombExplosion : public Explosion {
    NODE(SwordBombExplosion, Explosion)
public:
    Signal<Hittable*, std::string, double, double> hitMonster;
    // Creates a blast with the strength of the sword's bomb. It points in the direction of the blade.
    static void at(Vec2 place, double bladeAngle, PrimaryWeapon& sword);

protected:
    void reach(Hittable& monster) override { hitMonster(&monster, damageSource, damage, stun); }
};
