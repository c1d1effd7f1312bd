// What flies out of a drone yard in a wave and comes back in the end. Every peer flies its own copies; those
// of the host alone change monsters.
#pragma once
#include "engine/scene/Node2D.h"
#include "game/Listeners.h"

class AnimatedSprite;

class WaveDrone : public Node2D, public LossListener {
    NODE(WaveDrone, Node2D)
public:
    // ---- told before it enters the tree ----
    std::string teamId;
    double buff = 0; // what an overcharge adds

    bool returning = false;
    virtual void returnToOrigin();
    void onGameLost() override { hide(), setStill(true); }
    void onBuilt() override;
    void onReady() override;

protected:
    Vec2 way() const { return goalPos - position(); }
    void fly(double speed, double acceleration, double dt);
    bool isHome() const; // and done

    Vec2 origin, goalPos, velocity;
    AnimatedSprite* sprite = nullptr;
};
