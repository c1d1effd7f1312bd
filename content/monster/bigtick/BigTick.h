// An armoured tick with a shovel for a head. It digs itself in for a while, comes up at the same place, and
// bursts at the hull like a small tick.
#pragma once
#include "content/monster/tick/Tick.h"

class BigTick : public Tick {
    NODE(BigTick, Tick)
public:
    enum class Below : uint8_t { NO, BURROW, EMERGE };
    Below below = Below::NO;

    void init() override;
    void subProcess(double dt) override;
    void handleFullStun() override;
    void stagger() override {}
    void resumeAfterStagger() override;
    void animationEnded() override;

protected:
    bool canGoHome() const override { return Super::canGoHome() && below == Below::NO; }
    void record(Record& r) override;

private:
    void burrow();
    void emerge();
    // Where on its path it digs itself in next, in pixels; how many seconds it will still stay below.
    double burrowProgress = 0, burrowedCooldown = 0;
};
