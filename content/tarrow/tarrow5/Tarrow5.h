// The fifth Tarrow, a small runner. It runs, jumps and falls, and carries nothing.
#pragma once
#include "content/tarrow/Tarrow.h"

class Tarrow5 : public Tarrow {
    NODE(Tarrow5, Tarrow)
public:
    double currentSpeed() const override;
    bool pickupHit() override { return false; }
    bool pickupHold() override { return false; }

    void init() override;
    void onBuilt() override;
    void physicsStep(double dt) override;

private:
    bool wantsToJump() const;
    void run(double dt);
    void showLight();
    void animate();

    bool rising = false, falling = true;
    double jumpStrengthLeft = 0;
    Weak<Tween> flicker;
    Sound* moveSound = nullptr;
};
