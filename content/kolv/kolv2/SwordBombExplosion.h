// The blast at the tip of a sword. The weapon books its hits, as it does those of the blade.
#pragma once
#include "content/shared/explosions/Explosion.h"

class PrimaryWeapon;

class SwordBombExplosion : public Explosion {
    NODE(SwordBombExplosion, Explosion)
public:
    Signal<Hittable*, std::string, double, double> hit_monster;
    // As strong as that sword's bomb is now; it bursts the way in which the blade points.
    static void at(Vec2 place, double bladeAngle, PrimaryWeapon& sword);

protected:
    void reach(Hittable& monster) override { hit_monster(&monster, damageSource, damage, stun); }
};
