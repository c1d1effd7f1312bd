// The explosion of a small rocket. It damages all monsters in its area once, right after its creation.
#pragma once
#include "engine/physics/Area.h"
#include "engine/scene/Task.h"

class BulletImpactExplosive : public Area {
    NODE(BulletImpactExplosive, Area)
public:
    double damage = 0;
    void onReady() override { burst(); }

private:
    Task burst();
};
