// One of the grid over a Kolv: it keeps its place there, shoots at whoever is nearest, and flies home once
// its shots are spent.
#pragma once
#include "content/gadgets/droneyard/WaveDrone.h"

class Monster;
class Tween;

class BattleDrone : public WaveDrone {
    NODE(BattleDrone, WaveDrone)
public:
    int64_t seed = 0; // no two fly alike, but on all peers the same
    void setGoalPosition(Vec2 place);
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void showFlight(double dt);
    Monster* nearest() const;
    void shoot();

    double speed = 0, timeBetweenShots = 0, cooldown = 0, hovering = 0; // seconds; the last in its place
    int shotsRemaining = 1;
    Weak<Tween> recoil;
};
