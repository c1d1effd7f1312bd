// While a wave is there, each kind on the field is heard: the more there are, the louder. Below it stand sounds whose
// names begin with the kind's: "walker_loop"; or "rockman_call", with `one_shot`, for the first of them in a wave.
#pragma once
#include "engine/audio/SoundPlayer.h"
#include "systems/data/Data.h"

class MonsterAmbience : public SoundPlayer {
    NODE(MonsterAmbience, SoundPlayer)
public:
    double beginAt = 1, maximumAt = 2; // so many are heard, and so many are loudest
    bool one_shot = false;             // once a wave
    void roundStarts() { startOneShot = one_shot; }
    void update(int count);
    void onReady() override;
    void frame(double dt) override;

private:
    double baseVolume = 0, goalVolume = 0;
    bool shouldStop = false, startOneShot = false;
};

class BattleAmbience : public Node, public PropertyListener {
    NODE(BattleAmbience, Node)
public:
    void init(const std::string& team); // whoever isn't told a team hears nothing
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void frame(double dt) override;

private:
    std::string teamId;
};
