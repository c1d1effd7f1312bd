// A piece of earth that a grenade tears out of the ground. It flies off with a spiral of smoke, and ends
// where it lands.
#pragma once
#include "engine/physics/RigidBody.h"

class Timer;

class SmoketrailDebris : public RigidBody {
    NODE(SmoketrailDebris, RigidBody)
public:
    double speed = 1;    // factor for the speed with which the piece flies off
    bool active = false; // false at first: the piece then bounces off the ground instead of landing

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void startTimeOver();
    void land();

    Node2D* smoke = nullptr;
    Timer* startTimer = nullptr;
    double rot = 0; // rotation of the smoke around the piece
    bool landed = false;
};
