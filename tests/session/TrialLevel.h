// A level that stands at once: 20 x 20 cells of plain rock, nobody in it.
#pragma once
#include "stages/level/LevelStage.h"
#include "stages/level/LevelStartData.h"
#include "systems/network/JoinableMap.h"
#include "tests/Game.h"

class TrialMap : public Node, public JoinableMap {
    NODE(TrialMap, Node)
public:
    std::shared_ptr<LevelStartData> start;
    Bytes states;                 // of its tiles
    std::vector<int> askedToSend; // for which peers

    Dict getMapData() const override;
    const std::vector<std::string>& getBiomes() const override { return start->biomes; }
    const Placements& getChamberPlacements() const override { return start->chamberPlacements; }
    const Placements& getCavePlacements() const override { return start->cavePlacements; }
    Bytes getTileStateData() const override { return states; }
    void setTileStateData(const Bytes& data) override { states = data; }
    void network_tiles_to_destroy(int peerId) override { askedToSend.push_back(peerId); }
};

class TrialLevel : public LevelStage {
    NODE(TrialLevel, LevelStage)
public:
    void onEnter() override;
    void build(const StageData& data) override;
    void sendStageSpawnPackets(int peerId) override;

private:
    void setStageSpawnData(Bytes tarrows);
};

// The project with this level in place of the real one.
Files withTrialLevel();
