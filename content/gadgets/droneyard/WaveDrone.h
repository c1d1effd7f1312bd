// A drone that leaves the drone yard in a wave. Drones that are still out at the end of the wave fly back.
// Every peer moves its own copies; only the host's copies affect monsters.
#pragma once
#include "engine/scene/Node2D.h"
#include "game/Listeners.h"

class AnimatedSprite;

class WaveDrone : public Node2D, public LossListener {
    NODE(WaveDrone, Node2D)
public:
    // ---- set before the drone enters the tree ----
    std::string teamId;
    double buff = 0; // 0.2: a fifth stronger and larger, as the drone yard is overcharged

    bool returning = false;
    virtual void returnToOrigin();
    void onGameLost() override { hide(), setStill(true); }
    void onBuilt() override;
    void onReady() override;

protected:
    Vec2 way() const { return goalPos - position(); }
    void fly(double speed, double acceleration, double dt);
    bool isHome() const; // true once it has flown back to the yard

    Vec2 origin, goalPos, velocity;
    AnimatedSprite* sprite = nullptr;
};
