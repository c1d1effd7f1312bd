// One drone of the battle grid over a Kolv. It keeps its place there, shoots at the nearest monster, and
// flies home once it has no shots left.
#pragma once
#include "content/gadgets/droneyard/WaveDrone.h"

class Monster;
class Tween;

class BattleDrone : public WaveDrone {
    NODE(BattleDrone, WaveDrone)
public:
    int64_t seed = 0; // makes each drone fly a little differently, but alike on all peers
    void setGoalPosition(Vec2 place);
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    void showFlight(double dt);
    Monster* nearest() const;
    void shoot();

    // `speed` is in pixels a second, the others are in seconds. `hovering`: time since it reached its place.
    double speed = 0, timeBetweenShots = 0, cooldown = 0, hovering = 0;
    int shotsRemaining = 1;
    Weak<Tween> recoil;
};
