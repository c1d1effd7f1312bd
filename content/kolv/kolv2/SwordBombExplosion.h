// The blast at the tip of a sword. The weapon books its hits, as it does those of the blade.
#pragma once
#include "content/shared/explosions/Explosion.h"

class SwordBombExplosion : public Explosion {
    NODE(SwordBombExplosion, Explosion)
public:
    Signal<Hittable*, std::string, double, double> hit_monster;

protected:
    void reach(Hittable& monster) override { hit_monster(&monster, damageSource, damage, stun); }
};
