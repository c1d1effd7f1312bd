// The rules around the relic: players bring it home and must survive the final wave. If the Kolv falls in
// that wave, a bomb kills all monsters. The relic hunt adds little to these rules, and some assignments use
// them, too.
//
//   RelicRun.cpp     the rules
//   RelicMusic.cpp   the music on the way home and in the last wave
#pragma once
#include "content/gamemode/shared/RunMode.h"

class CobaltBomb;
class SoundPlayer;
class Tween;

class RelicRun : public RunMode {
    NODE(RelicRun, RunMode)
public:
    bool started = false;        // the relic has been dug out
    bool relicRetrieved = false; // the relic is home
    void init() override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onBuilt() override;
    void frame(double dt) override;

protected:
    Task play(std::string how) override; // `how` is "won" or "fallen"
    void keepRewards() override;
    virtual void rewardWin(); // unlocks achievements, and queues skins of Tarrows for `Rewards`
    void startFinalAct();     // starts the final wave after a moment, on the host; surviving it wins the run
    static bool isHostile();
    // The strength of the next wave. It grows with what was brought home and with each wave.
    static double weightOf(std::string_view teamId, double base);
    bool finalActRuns = false; // only set on the host

private:
    void setLoose(double relics) { started |= relics > 0; }
    void relicReturned(double relics);
    void waveChanged(bool present);
    void kolvHealthChanged(double health);
    Task win();
    void startFinale(bool on);
    void focusVignettes(CobaltBomb* bomb);

    // ---- music ----
    void choosePieces(const std::string& tarrowId); // does nothing if that kind has no music
    void fadeRetrievalMusicIn(const std::string& carrierKind);
    void fadeRetrievalMusicOut(double time = 4);
    void onRelicRetrievalLayer1IntroFinished();
    void startDesperation();
    void showDesperation(double health);
    void fadeDesperationOut(bool force = false);
    Tween& newFade(Weak<Tween>& fade); // replaces the running fade

    double maxD = 0; // distance from home at which the relic was found
    // For the music on the way home. `mod2`: how far its second layer is faded in, 0 to 1. `mod3`: 0 during
    // its intro, then 1.
    double mod2 = 0, mod3 = 0;
    bool musicPlaying = false;
    std::string relicRetrievalMusicType; // the kind of Tarrow whose music is loaded
    SoundPlayer *intro = nullptr, *layer1 = nullptr, *layer2 = nullptr, *desperation1 = nullptr,
                *desperation2 = nullptr;
    Weak<Tween> musicFade, desperationFade;
};
