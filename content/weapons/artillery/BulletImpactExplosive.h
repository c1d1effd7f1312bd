// The explosion of a small rocket. It damages all monsters in its area once, right after its creation.
#pragma once
#include "engine/physics/Area.h"
#include "engine/scene/Task.h"

struct Hittable;

class BulletImpactExplosive : public Area {
    NODE(BulletImpactExplosive, Area)
public:
    std::string teamId;
    double damage = 0;
    Signal<Hittable*, std::string, double, double> hitMonster; // monster, source, damage, stun
    void onReady() override { burst(); }

private:
    Task burst();
};
