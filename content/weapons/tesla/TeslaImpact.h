// The flash where lightning strikes. Stronger weapons have larger ones.
#pragma once
#include "engine/scene/Node2D.h"

class ReticlePolarForks;
class Sprite;

class TeslaImpact : public Node2D {
    NODE(TeslaImpact, Node2D)
public:
    void setPower(int level, double radius); // call this before it enters the tree
    void onReady() override;
    void frame(double dt) override;

private:
    Sprite* indicator() const;
    double circleScale = 1, staticScale = 1, indicatorScale = 1;
};
