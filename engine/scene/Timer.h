// Emits `timeout` after a time, once or repeatedly.
#pragma once
#include "engine/scene/Node.h"

class Timer : public Node {
    NODE(Timer, Node)
public:
    double waitTime = 1;                                      // seconds
    bool oneShot = false, autostart = false, onSteps = false; // onSteps: counts in steps, not in frames
    Signal<> timeout;

    void start(double seconds = -1); // starts anew; `seconds` becomes the new `waitTime` unless it is below 0
    void stop();
    void setPaused(bool paused) { held = paused; } // the remaining time is kept
    bool isPaused() const { return held; }
    bool isStopped() const { return !running; }
    double timeLeft() const { return running ? left : 0; }

    void onReady() override;
    void advance(double dt) override;
    void advanceStep(double dt) override;

private:
    void pass(double dt);
    double left = 0; // seconds until `timeout`
    bool running = false, held = false;
};
