// An armoured tick with a shovel for a head: dives away for a moment, comes up where it went down, and bursts at the
// hull like the small ones.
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
    double burrowProgress = 0, burrowedCooldown = 0; // where it goes down next, and for how long
};
