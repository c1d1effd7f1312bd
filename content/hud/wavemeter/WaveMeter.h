// Shows when the next monsters come: with a bar that runs out, the wave's number, and an icon that blinks
// during a wave. Players deep in the mine are warned in time to get home; the meter learns how long each
// player takes.
//
// The team's wave director counts the time; upgrades decide which parts are visible.
#pragma once
#include "content/hud/HudElement.h"
#include "game/Listeners.h"

class Line;
class SoundPlayer;
class Tarrow;

class WaveMeter : public HudElement, public PauseListener {
    NODE(WaveMeter, HudElement)
public:
    static constexpr double secondsPerPixel = 4;

    // ---- widths in pixels ----
    // The bar's length for the whole time between two waves.
    double barWidth() const { return maxSpawnRectSize; }
    double goalWidth() const { return goalRectSize; } // the length that the bar glides to
    double delayBarWidth() const { return maxDelayRectSize; }
    int64_t shownCounter() const { return counter; }
    bool isFlaring() const { return flare; }
    bool hasWarned() const { return warned; }

    void showPathToKolv(Tarrow* tarrow);
    void removePathToKolv();

    void init() override;
    void onBuilt() override;
    void frame(double dt) override;
    void draw(Canvas& canvas) const override;
    void pauseChanged() override;

private:
    void setCountdown(double left);
    void setWave(bool present, bool before);
    void setWarner(bool on) { warns = on; }
    // The bar and the counter are upgrades. They can't be switched off again, as upgrades are bought for
    // good.
    void showBar(bool on) { showsBar |= on; }
    void showCounter(bool on) { showsCounter |= on; }
    void onStationEvent();
    void onGameOver(std::string result);
    Tarrow* tarrow() const;
    Value ofTeam(std::string_view key, const Value& otherwise) const {
        return Data->ofOr(teamId, key, otherwise);
    }
    bool isWavePresent() const { return bool(ofTeam(".monsters.wavepresent", false)); }
    bool oneInsideStation() const;

    void advanceBar(double dt);
    void advanceDelay();
    void fitWidth();
    void countWave(int64_t cycle);

    void warnInTime(double secondsLeft);
    void warn();
    void onKolvEvent();
    void adaptWarning();
    void waveBegins();
    void waveEnds(bool changed);

    void setFlare(bool on) { flare = on; }
    void switchFlare();
    void stopFlare();

    bool showsBar = false, showsCounter = false, showsWaves = false, showsDelay = false, delayed = false;
    double goalRectSize = 0, spawnRectSize = 0, maxSpawnRectSize = 25;
    double delayRectSize = 0, maxDelayRectSize = 25, lastTimeBetweenWaves = 0;
    int64_t counter = 0;

    // `warns`: the team has bought the warning; `warned`: it was given since the last wave ended
    bool warns = false, warned = false;
    bool homeAfterWarning = false, waveStarted = false;
    double timeSinceHome = 0, timeSinceWaveStart = 0;

    bool flare = false;
    int alarms = 0; // number of alarms in this wave since a player last sat at the weapons
    Weak<Tween> flareTimer;
    Weak<Line> pathLine;
    SoundPlayer *warningSound = nullptr, *waveEndSound = nullptr;
    // Keys that are looked up in every frame, so they are built only once.
    std::string hostileLimit, repellentId;
};
