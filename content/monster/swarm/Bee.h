// One of a swarm. It knows its goal and whoever flies near it, keeps its distance from them, and stays with
// them.
#pragma once
#include "content/monster/Monster.h"

class Bee : public Monster {
    NODE(Bee, Monster)
public:
    Weak<Node2D> swarmCenter;
    void init() override;
    void subProcess(double dt) override;
    void leave(double dt) override;
    void onGameLost() override { leaving = true; }
    void handleDamage() override { animation("hit"); }
    void animationEnded() override { animation("fly"); }
    void animateDeath() override;

private:
    void steer();
    std::vector<Area*> neighbors() const;
    Vec2 toward(const std::vector<Area*>& others) const;
    Area* neighborhood = nullptr;
    Vec2 dir;
    double updateCooldown = 0; // seconds
};
