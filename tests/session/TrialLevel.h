// A level that stands at once: its mine, and Tarrows that do nothing.
#pragma once
#include "stages/level/LevelStage.h"
#include "tests/Game.h"

class TrialLevel : public LevelStage {
    NODE(TrialLevel, LevelStage)
public:
    void beforeReady() override {} // it has players of its own
    void onEnter() override;
    void build(const StageData& data) override;
    void beforeStart() override;
    void end() override;
    void sendStageSpawnPackets(int peerId) override;

private:
    void placeTarrow(const std::string& playerId, int peerId);
    void setStageSpawnData(Bytes tarrows);
};

// The project with this level in place of the real one.
Files withTrialLevel();
