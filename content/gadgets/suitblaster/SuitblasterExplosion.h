// Sparks rush in, and a moment later the rock around gives way, or a line of it where its wearer was heading.
#pragma once
#include "engine/scene/Node2D.h"
#include "game/Owned.h"

class SuitblasterExplosion : public Node2D, public Owned {
    NODE(SuitblasterExplosion, Node2D)
public:
    Vec2 dir; // where its wearer was steering
    void explode();
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void breakRock(double radius) const;
    double timeLeft = 0.6;
};
