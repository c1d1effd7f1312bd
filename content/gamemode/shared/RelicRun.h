// The rules around the relic: players bring it home and must survive the final wave. If the Kolv falls in that wave, a
// bomb takes all monsters along. The relic hunt consists of little else; assignments may use it too.
//
//   RelicRun.cpp     the rules
//   RelicMusic.cpp   what one hears on the way home, and in the last wave
#pragma once
#include "content/gamemode/shared/RunMode.h"

class CobaltBomb;
class SoundPlayer;
class Tween;

class RelicRun : public RunMode {
    NODE(RelicRun, RunMode)
public:
    bool started = false;        // the relic lies loose
    bool relicRetrieved = false; // it is home
    void init() override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onBuilt() override;
    void frame(double dt) override;

protected:
    Task play(std::string how) override; // "won" or "fallen"
    void keepRewards() override;
    virtual void rewardWin(); // achievements and suits
    void startFinalAct();     // on the host, in a moment; its end wins the run
    static bool isHostile();
    // How heavy the next wave is: by the ore brought home and the waves so far.
    static double weightOf(std::string_view teamId, double base);
    bool finalActRuns = false; // on the host

private:
    void setLoose(double relics) { started |= relics > 0; }
    void relicReturned(double relics);
    void waveChanged(bool present);
    void kolvHealthChanged(double health);
    Task win();
    void startFinale(bool on);
    void focusVignettes(CobaltBomb* bomb);

    // ---- music ----
    void choosePieces(const std::string& tarrowId); // if there are any of its kind
    void fadeRetrievalMusicIn(const std::string& carrierKind);
    void fadeRetrievalMusicOut(double time = 4);
    void _on_RelicRetrievalLayer1Intro_finished();
    void startDesperation();
    void showDesperation(double health);
    void fadeDesperationOut(bool force = false);
    Tween& newFade(Weak<Tween>& fade); // in place of the one that runs

    double maxD = 0; // distance from home at which the relic was found
    // How much of the second layer is faded in; whether the first one's intro is over.
    double mod2 = 0, mod3 = 0;
    bool musicPlaying = false;
    std::string relicRetrievalMusicType; // the kind of Tarrow whose music is loaded
    SoundPlayer *intro = nullptr, *layer1 = nullptr, *layer2 = nullptr, *desperation1 = nullptr,
                *desperation2 = nullptr;
    Weak<Tween> musicFade, desperationFade;
};
