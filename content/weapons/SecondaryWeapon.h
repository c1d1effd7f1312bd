// A gadget that shoots from a Kolv by itself, unless a player steers it.
#pragma once
#include "engine/scene/Node2D.h"

class SecondaryWeapon : public Node2D {
    NODE(SecondaryWeapon, Node2D)
public:
    std::string teamId;
    bool playerControlled = false;
    int playerControlledDeviceId = -1;
    Vec2 move;
    bool firing = false;
    double currentSpeed = 0, acceleration = 0; // for the gadgets' own movement

    virtual void start() {}
    virtual void stop() {}
    void inputs(Vec2 moveValue, double fireValue, double /*special*/ = 0, Vec2 /*mouseGlobal*/ = {}) {
        firing = fireValue > 0;
        move = moveValue;
    }
    void setPlayerControlled(int deviceId) {
        playerControlledDeviceId = deviceId;
        playerControlled = true;
    }
};
