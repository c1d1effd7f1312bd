// A piece that a grenade tears out of the ground; it flies off in a spiral of smoke and goes out where it lands.
#pragma once
#include "engine/physics/RigidBody.h"

class Timer;

class SmoketrailDebris : public RigidBody {
    NODE(SmoketrailDebris, RigidBody)
public:
    double speed = 1;    // times that of the smallest blast
    bool active = false; // it may land: on its way up it only bounces

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void startTimeOver();
    void land();

    Node2D* smoke = nullptr;
    Timer* startTimer = nullptr;
    double rot = 0; // of the smoke about the piece
    bool landed = false;
};
