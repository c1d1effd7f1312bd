// A ball of lightning that hurts whoever it touches and shrinks as it works. Who places it gives it strength.
#pragma once
#include "engine/physics/Area.h"

class BallLightning : public Area {
    NODE(BallLightning, Area)
public:
    double strength = 1, baseDamage = 1;
    void strengthen(double amount) { strength += amount, wasStrengthened = true; }
    void onReady() override;
    void physicsStep(double dt) override;

private:
    bool wasStrengthened = false; // since the last step
    double timeSinceLastHit = 99;
};
