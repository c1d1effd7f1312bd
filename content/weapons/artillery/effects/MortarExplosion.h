// The explosion of a grenade: fire, smoke, and a ring with the radius of its damage. It shakes only its own
// team's cameras.
#pragma once
#include "engine/scene/Node2D.h"

class MortarExplosion : public Node2D {
    NODE(MortarExplosion, Node2D)
public:
    int size = 0; // size of the grenade, 0 to 4
    double radius = 10;
    bool splashMode = false; // true: four times as many sparks
    std::string teamId;
    void onReady() override;

private:
    void light();
    void spread();
};
