// A piece of debris at the landing place of the Kolv.
#pragma once
#include "engine/physics/RigidBody.h"

class Sprite;
class Timer;

class Debris : public RigidBody {
    NODE(Debris, RigidBody)
public:
    void onReady() override;
    void physicsStep(double dt) override;

private:
    Sprite* sprite = nullptr;
    Timer* deathTimer = nullptr;
};
