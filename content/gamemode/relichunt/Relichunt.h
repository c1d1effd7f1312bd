// Find the relic in the mine, bring it home, and live through the wave that comes for it.
//
// Each machine runs the end by itself, by the properties that the host changes.
#pragma once
#include "content/gamemode/GameMode.h"
#include "engine/scene/Task.h"
#include "systems/data/Data.h"

class Carryable;
class SoundPlayer;

class Relichunt : public Node, public GameMode, public PropertyListener {
    NODE(Relichunt, Node)
public:
    int runWeightOverride = -1; // -1: none
    void init() override;
    double getRunWeight(std::string_view teamId) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onBuilt() override;
    void frame(double dt) override;

private:
    void relicReturned();
    void kolvHealthChanged(double health);
    void finalWaveChanged(bool present);
    Task win(double untilMusic, bool alternate);
    Task lose();
    void startFinale();
    void rewardWin();
    void showPanel();

    // The music of the way home: the nearer the Kolv, the fuller.
    void fadeRetrievalMusicIn();
    void fadeRetrievalMusicOut(double time = 4);
    void fadeDesperationOut();

    bool started = false;        // the relic lies loose
    bool relicRetrieved = false; // it is home
    bool musicPlaying = false;
    double maxD = 0; // how far from home it was found
    SoundPlayer *intro = nullptr, *layer1 = nullptr, *layer2 = nullptr, *desperation1 = nullptr, *desperation2 = nullptr;
};
