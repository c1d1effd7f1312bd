// The main game mode: players find the relic in the mine, bring it home, and survive the final wave.
#pragma once
#include "content/gamemode/shared/RelicRun.h"

class Relichunt : public RelicRun {
    NODE(Relichunt, RelicRun)
public:
    int runWeightOverride = -1; // -1: not set
    void prepareRun(LevelStartData& startData) override;
    void init() override;
    void afterInitialized() override;
    double getRunWeight(std::string_view teamId) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    void rewardWin() override;
};
