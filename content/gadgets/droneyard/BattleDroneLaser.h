// A bolt of light that a battle drone fires. It follows its monster, and shrinks while it flies.
#pragma once
#include "engine/physics/Area.h"

class AnimatedSprite;
class Monster;
class Particles;

class BattleDroneLaser : public Area {
    NODE(BattleDroneLaser, Area)
public:
    Weak<Monster> target;
    int damage = 0;
    double speed = 0;

    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void touch(Area* area);
    void deactivate(std::string_view animation);

    bool flying = true;
    double lifetime = 0, steering = 0;
    Vec2 way = Vec2(-0.1, 1).normalized(), goal;
    AnimatedSprite* sprite = nullptr;
    Particles* trail = nullptr;
};
