// While a wave is there, each kind on the field is heard: the more there are, the louder. Below it stands one loop a
// kind, whose name begins with the kind's: "walker_loop".
#pragma once
#include "engine/audio/SoundPlayer.h"

class MonsterAmbience : public SoundPlayer {
    NODE(MonsterAmbience, SoundPlayer)
public:
    double beginAt = 1, maximumAt = 2; // so many are heard, and so many are loudest
    void update(int count);
    void onReady() override;
    void frame(double dt) override;

private:
    double baseVolume = 0, goalVolume = 0;
    bool shouldStop = false;
};

class BattleAmbience : public Node {
    NODE(BattleAmbience, Node)
public:
    std::string teamId;
    void frame(double dt) override;
};
