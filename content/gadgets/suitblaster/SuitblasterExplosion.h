// The blaster's explosion. Sparks rush in, and a moment later it breaks the rock around it, or a line of
// cells in the direction in which the wearer was steering.
#pragma once
#include "engine/scene/Node2D.h"
#include "game/Owned.h"

class SuitblasterExplosion : public Node2D, public Owned {
    NODE(SuitblasterExplosion, Node2D)
public:
    Vec2 dir; // the direction in which the wearer was steering
    void explode();
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void breakRock(double radius) const;
    double timeLeft = 0.6;
};
