// Find the relic in the mine, bring it home, and live through the wave that comes for it. Who falls then
// takes all monsters along.
//
//   Relichunt.cpp    the rules
//   RelicMusic.cpp   what one hears on the way home, and in the last wave
//
// Each machine runs the end by itself, by the properties that the host changes.
#pragma once
#include "engine/scene/Task.h"
#include "game/GameMode.h"
#include "systems/data/Data.h"

class CobaltBomb;
class SoundPlayer;
class Tween;

class Relichunt : public Node, public GameMode, public PropertyListener {
    NODE(Relichunt, Node)
public:
    int runWeightOverride = -1;  // -1: none
    bool started = false;        // the relic lies loose
    bool relicRetrieved = false; // it is home
    void init() override;
    void afterInitialized() override;
    double getRunWeight(std::string_view teamId) override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onBuilt() override;
    void frame(double dt) override;

private:
    void catchUp();
    void relicReturned();
    void waveChanged(bool present);
    void kolvHealthChanged(double health);
    Task win();
    Task lose();
    void startFinale();
    void focusVignettes(CobaltBomb* bomb);
    void showPanel();
    void rewardWin();
    bool finalActRuns = false; // on the host
    bool ended = false;        // one end a run, whatever else comes
    bool panelShown = false;

    // ---- music ----
    void fadeRetrievalMusicIn(const std::string& carrierKind);
    void fadeRetrievalMusicOut(double time = 4);
    void _on_RelicRetrievalLayer1Intro_finished();
    void startDesperation();
    void showDesperation(double health);
    void fadeDesperationOut(bool force = false);
    Tween& newFade(Weak<Tween>& fade); // in place of the one that runs

    double maxD = 0; // how far from home it was found
    double mod2 = 0,
           mod3 = 0; // how much of the second layer is faded in; whether the first one's intro is over
    bool musicPlaying = false;
    std::string relicRetrievalMusicType; // the kind of Tarrow whose music is loaded
    SoundPlayer *intro = nullptr, *layer1 = nullptr, *layer2 = nullptr, *desperation1 = nullptr,
                *desperation2 = nullptr;
    Weak<Tween> musicFade, desperationFade;
};
