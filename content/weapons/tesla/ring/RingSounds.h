// Sounds of the rings: two loops that get higher with the speed, and a rising sound while the charge grows.
#pragma once
#include "engine/scene/Node2D.h"

class Sound;

class RingSounds : public Node2D {
    NODE(RingSounds, Node2D)
public:
    double shotCharge = 0, speed = 0; // set by the weapon
    void start() { startStop = 0; }
    void stop() { startStop = AT_REST_DECIBELS, shotCharge = speed = 0; }
    void onReady() override;
    void physicsStep(double dt) override;

private:
    static constexpr double AT_REST_DECIBELS = -12; // added to the loops while the weapon is off
    double lastCharge = 0, volume = 0, pitch = 0, startStop = AT_REST_DECIBELS;
    bool pressing = false;
};
