// The blast of a small rocket: a step after it came it hurts whatever is in it.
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
