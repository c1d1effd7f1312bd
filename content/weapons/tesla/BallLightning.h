// A ball of lightning that damages monsters it touches. It shrinks unless something strengthens it, and
// faster while it does damage. Its creator sets its strength.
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
    bool wasStrengthened = false; // true if it got strength since the last step
    double timeSinceLastHit = 99;
};
