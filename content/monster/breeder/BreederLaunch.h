// A breeder that is thrown far off, into the distance, and turns as it flies.
//   launch->launch_rotation = 0.3; // from straight up
//   launch->start();               // it frees itself
#pragma once
#include "engine/scene/Node2D.h"

class BreederLaunch : public Node2D {
    NODE(BreederLaunch, Node2D)
public:
    double launch_rotation = 0;
    Signal<> animation_finished;
    void start();
    void onReady() override;
    void frame(double dt) override;

private:
    Vec2 from;
    double turn = 0, time = -1; // radians in all; seconds, none before it starts
};
