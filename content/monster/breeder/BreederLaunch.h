// A distant breeder that is thrown through the air and turns as it flies.
//   launch->launchRotation = 0.3; // radians from straight up
//   launch->start();               // it frees itself at the end
#pragma once
#include "engine/scene/Node2D.h"

class BreederLaunch : public Node2D {
    NODE(BreederLaunch, Node2D)
public:
    double launchRotation = 0;
    Signal<> animationFinished;
    void start();
    void onReady() override;
    void frame(double dt) override;

private:
    Vec2 from;
    // `turn`: how far it turns in its flight, in radians. `time`: seconds since the start; -1 before that.
    double turn = 0, time = -1;
};
