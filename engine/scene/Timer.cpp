/*
 * Counts `left` down by frame or step time, as `onSteps` chooses, and emits `timeout` when it runs
 * out.
 */
#include "engine/scene/Timer.h"

REGISTER(Timer, c) {
    c.field("waitTime", &Timer::waitTime)
        .field("oneShot", &Timer::oneShot)
        .field("autostart", &Timer::autostart)
        .field("onSteps", &Timer::onSteps);
}

void Timer::start(double seconds) {
    if (seconds >= 0) waitTime = seconds;
    left = waitTime;
    running = true;
}
void Timer::stop() { running = false; }
void Timer::onReady() {
    if (autostart) start();
}
void Timer::advance(double dt) {
    if (!onSteps) pass(dt);
}
void Timer::advanceStep(double dt) {
    if (onSteps) pass(dt);
}
void Timer::pass(double dt) {
    // The subtraction comes last in the condition, so a stopped or paused timer loses no time.
    if (!running || held || (left -= dt) > 1e-9) return;
    // The state is settled before the signal, so a receiver may call start or stop. Lateness
    // carries over: with a waitTime of 1 and `left` at -0.2, the next round lasts 0.8.
    if (oneShot)
        running = false;
    else
        left = std::max(left + waitTime, 0.0); // emits only once in a slow frame
    timeout();
}
