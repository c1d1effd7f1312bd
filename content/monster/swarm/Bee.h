// A bee of a swarm. It flies toward the swarm's goal and stays near its neighbours, but not too near.
#pragma once
#include "content/monster/Monster.h"

class Bee : public Monster {
    NODE(Bee, Monster)
public:
    Weak<Node2D> swarmCenter;
    void init() override;
    void subProcess(double dt) override;
    void leave(double dt) override;
    void handleDamage() override { animation("hit"); }
    void animationEnded() override { animation("fly"); }
    void animateDeath() override;

private:
    void steer();
    std::vector<Area*> neighbors() const;
    Vec2 toward(const std::vector<Area*>& others) const;
    Area* neighborhood = nullptr;
    Vec2 dir;
    double updateCooldown = 0; // seconds until the bee steers again
};
