// Plays the sounds of the living monsters during a wave. The names of the sounds begin with that of the kind:
// "rockman_loop" plays while a rockman lives, and louder if there are several. "rockman_call" plays once a
// wave, when the first rockman comes.
#pragma once
#include "engine/audio/SoundPlayer.h"
#include "systems/data/Data.h"

class MonsterAmbience : public SoundPlayer {
    NODE(MonsterAmbience, SoundPlayer)
public:
    std::string_view breed;
    bool isCall = false;
    void waveStarts() { mayCall = isCall; }
    void update(int count); // number of living monsters of its kind
    void onReady() override;
    void frame(double dt) override;

private:
    double baseVolume = 0, goalVolume = 0;
    bool shouldStop = false, mayCall = false;
};

class BattleAmbience : public Node, public PropertyListener {
    NODE(BattleAmbience, Node)
public:
    void init(const std::string& team); // chooses the team whose monsters are heard
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onBuilt() override;
    void frame(double dt) override;

private:
    void provide(std::string_view breed, bool isCall);
    std::string teamId;
};
