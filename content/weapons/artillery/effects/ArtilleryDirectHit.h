// The effect of a grenade that hits a monster directly: streaks of light, and then flames for a moment.
#pragma once
#include "engine/scene/Node2D.h"
#include "engine/scene/Task.h"

class ArtilleryDirectHit : public Node2D {
    NODE(ArtilleryDirectHit, Node2D)
public:
    void onReady() override { strike(); }

private:
    Task strike();
};
