// Where a grenade burst: fire, smoke and a ring as wide as the blast reaches. It shakes its own team's cameras alone.
#pragma once
#include "engine/scene/Node2D.h"

class MortarExplosion : public Node2D {
    NODE(MortarExplosion, Node2D)
public:
    int size = 0; // of the grenade, 0 to 4
    double radius = 10;
    bool splashMode = false; // four times the sparks
    std::string teamId;
    void onReady() override;

private:
    void light();
    void spread();
};
