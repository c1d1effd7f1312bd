/*
 * Shows the time to the next wave, warns a player who is far from the Kolv, and sounds the alarm
 * during a wave. Followed values set the goals; `frame` moves the bars towards them, fits the
 * width and counts the times from which the next warning is adjusted. After a warning, the
 * player's return and the start of the wave can come in either order, and the later one calls
 * `adaptWarning`. The warning and the alarm share `flareTimer` and the icon's light, so both begin
 * with `stopFlare`.
 */
#include "content/hud/wavemeter/WaveMeter.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/render/Canvas.h"
#include "engine/render/Line.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(WaveMeter, c) {}

namespace {
// Writes a property that all peers share. Only the host does so.
void keep(const std::string& owner, std::string_view key, double value) {
    // Equal values aren't written again, so this can be called in every frame.
    if (Network->isServer() && Data->ofOr(owner, key, Value()) != Value(value))
        Data->apply(owner, key, value);
}
} // namespace

void WaveMeter::onBuilt() {
    join("pauseL");
    warningSound = child<SoundPlayer>("WarningSound");
    waveEndSound = child<SoundPlayer>("WaveEndSound");
}

void WaveMeter::init() {
    hostileLimit = teamId + ".hostile";
    repellentId = teamId + ".repellent";
    using W = WaveMeter;
    Data->follow(this, teamId + ".wavemeter.showbar", &W::showBar);
    Data->follow(this, teamId + ".wavemeter.showcounter", &W::showCounter);
    Data->follow(this, teamId + ".wavemeter.warner", &W::setWarner);
    Data->follow(this, teamId + ".monsters.cycle", &W::countWave);
    Data->follow(this, teamId + ".monsters.wavecooldown", &W::setCountdown);
    Data->follow(this, teamId + ".monsters.wavepresent", &W::setWave);
    Data->follow(this, teamId + ".event.tarrows.insidestation", &W::onStationEvent);
    Data->follow(this, teamId + ".event.tarrows.insidekolv", &W::onKolvEvent);
    Data->follow(this, "game.over", &W::onGameOver);
}

Tarrow* WaveMeter::tarrow() const { return Tarrows->getTarrow(playerId); }
bool WaveMeter::oneInsideStation() const { return Tarrows->oneInsideStation(teamId); }

void WaveMeter::setCountdown(double left) {
    // Waits until `countWave` has set a time to divide by. With 60 pixels and half of the time
    // left, the goal is 59 * 0.5 = 29.5.
    if (lastTimeBetweenWaves > 0) goalRectSize = (maxSpawnRectSize - 1) * left / lastTimeBetweenWaves;
    warnInTime(left);
}
void WaveMeter::setWave(bool present, bool before) { present ? waveBegins() : waveEnds(before); }
void WaveMeter::onStationEvent() {
    // When nobody is inside any more, nothing happens here: during a wave, `switchFlare` notices
    // it at its next turn.
    if (oneInsideStation()) setFlare(isWavePresent());
}
void WaveMeter::onGameOver(std::string result) {
    if (!result.empty()) stopFlare();
}

// ---- the bars ----

void WaveMeter::frame(double dt) {
    showsWaves = GameWorld->isUpgradeLimitAvailable(hostileLimit);
    // Once shown, the delay bar stays, even after the delay has ended.
    showsDelay |= holds(GameWorld->boughtUpgrades, repellentId);
    advanceBar(dt);
    advanceDelay();
    fitWidth();
    // These times count only after a warning, and stand still during a pause.
    if (GameWorld->paused || !warned) return;
    if (homeAfterWarning) timeSinceHome += dt;
    if (waveStarted) timeSinceWaveStart += dt;
}

void WaveMeter::advanceBar(double dt) {
    // The speed grows with the distance, and `sign` adds one pixel to it, so the bar doesn't creep
    // ever more slowly near its goal. At a distance of 10 it moves at a rate of 11.
    double way = goalRectSize - spawnRectSize;
    way += sign(way);
    spawnRectSize = std::min(maxSpawnRectSize - 1, spawnRectSize + dt * GameWorld->cycleSpeed * way);
}

// Gadgets can delay the wave. Until the delay is over, the time to the wave stands still.
void WaveMeter::advanceDelay() {
    double delay = ofTeam(".monsters.wavedelay", 0).real();
    delayed = delay > 0;
    if (!delayed) {
        // Resetting the shared maximum gives the next delay a scale of its own. `maxDelayRectSize`
        // isn't reset, so the empty bar keeps its width.
        delayRectSize = 0;
        if (showsDelay) keep(teamId, ".monsters.maxwavedelay", 0);
        return;
    }
    showsDelay = true;
    // The longest delay so far stands for the full bar: if it was 20, a remaining delay of 5 fills
    // a quarter. It is at least `delay`, so the division below never meets 0.
    double longest = std::max(delay, ofTeam(".monsters.maxwavedelay", 0).real());
    keep(teamId, ".monsters.maxwavedelay", longest);
    maxDelayRectSize = std::floor(longest / secondsPerPixel);
    delayRectSize = delay / longest * maxDelayRectSize;
}

void WaveMeter::countWave(int64_t cycle) {
    lastTimeBetweenWaves = GameWorld->getTimeBetweenWaves(teamId);
    maxSpawnRectSize = std::floor(lastTimeBetweenWaves / secondsPerPixel);
    int64_t all = ofTeam(".run.durationcycles", -1).whole();
    // In cycle 12, a run of 30 cycles shows 18, and one without a set length shows 13. The cap
    // keeps the number to two digits, which fit into COUNTER_WIDTH.
    counter = std::min<int64_t>(99, all > 0 ? all - cycle : cycle + 1);
}

namespace {
constexpr double MARGIN = 2, COUNTER_WIDTH = 12, SIGN_WIDTH = 14, GAP_AFTER_BAR = 3, BAR_TOP = 5,
                 BAR_HEIGHT = 5, DELAY_BAR_TOP = 12, DELAY_BAR_HEIGHT = 3;
}

// Has to add up the same parts as `draw`. A bar of 40 pixels with counter and sign needs 12 + 43 +
// 14 + 2 = 71 pixels, so 12 cells.
void WaveMeter::fitWidth() {
    double bars = std::max(showsBar ? maxSpawnRectSize : 0, showsDelay ? maxDelayRectSize : 0);
    double width =
        showsCounter * COUNTER_WIDTH + (bars > 0 ? bars + GAP_AFTER_BAR : 0) + showsWaves * SIGN_WIDTH;
    resize({std::ceil((width > 0 ? width + MARGIN : 0) / HudGrid::CELL_SIZE), 3});
}

void WaveMeter::draw(Canvas& canvas) const {
    double x = MARGIN;
    if (showsCounter) {
        drawNumber(canvas, counter, {x + (COUNTER_WIDTH - MARGIN - widthOf(counter)) / 2, 7});
        x += COUNTER_WIDTH;
    }
    auto bar = [&](double top, double height, double width, double filled, Fill fill) {
        drawBar(canvas, {x, top - 1, width + 2, height + 2}, Fill::Edge);
        drawBar(canvas, {x + 1, top, width, height}, Fill::Empty);
        drawBar(canvas, {x + 1, top, std::round(filled), height}, fill);
    };
    // Above a delay bar this one moves up to 4, so its edge ends at 10, just before the other edge
    // starts at 11.
    double top = showsDelay ? BAR_TOP - 1 : BAR_TOP + 1;
    if (showsBar)
        bar(top, BAR_HEIGHT, maxSpawnRectSize, spawnRectSize, delayed ? Fill::Resting : Fill::Running);
    if (showsDelay)
        bar(DELAY_BAR_TOP, DELAY_BAR_HEIGHT, maxDelayRectSize, delayRectSize,
            delayed ? Fill::Running : Fill::Resting);
    double bars = std::max(showsBar ? maxSpawnRectSize : 0, showsDelay ? maxDelayRectSize : 0);
    if (bars > 0) x += bars + GAP_AFTER_BAR;
    // The icon's picture: 2 while it is lit, otherwise 1 (red) during a wave and 0 without one.
    double look = flare ? 2 : isWavePresent();
    if (showsWaves)
        canvas.picture(Texture::load("content/hud/wavemeter/sign"), {x, 3, 12, 12}, {look * 12, 0, 12, 12});
}

// ---- the warning ----

// Warns the player when only the time for the usual way home is left.
void WaveMeter::warnInTime(double secondsLeft) {
    constexpr double AT_HOME_DISTANCE = 150; // from the Kolv's entrance
    Tarrow* player = tarrow();
    if (!warns || warned || !player) return;
    double away = Utils::getPositionRelativeToKolv(player->globalPosition(), teamId).length();
    double factor = Data->ofOr(playerId, ".wavemeter.warningmodifier", 1).real();
    // At a distance of 1000 the warning comes 1.5 + 16 = 17.5 seconds before the wave with a
    // factor of 1, and 33.5 seconds before it with a factor of 2.
    if (away > AT_HOME_DISTANCE && secondsLeft <= 1.5 + (6 + away * 0.01) * factor) warn();
}

void WaveMeter::warn() {
    // Stays set until `waveEnds`, so the countdown doesn't repeat the warning in every step.
    warned = true;
    stopFlare();
    auto begin = [this] {
        setFlare(true);
        warningSound->play();
    };
    flareTimer = &tween().call(begin).wait(0.4).call([this] { setFlare(false); }).wait(0.2).loop(3);
    if (ofTeam(".wavemeter.pathtokolv", false)) showPathToKolv(tarrow());
}

void WaveMeter::onKolvEvent() {
    Tarrow* player = tarrow();
    // The event concerns the whole team, so this checks that the meter's own player is inside.
    if (!warns || !player || !player->isInsideKolv) return;
    removePathToKolv();
    if (!warned) return;
    homeAfterWarning = true;
    // Coming home after the wave has begun means being late. If the player is early, `waveBegins`
    // makes the adjustment, when the waiting time is known.
    if (waveStarted) adaptWarning();
}

// Adjusts the next warning: earlier if the player came home late, later if the player had to wait at home.
void WaveMeter::adaptWarning() {
    auto change = [this](double by) {
        double factor = Data->ofOr(playerId, ".wavemeter.warningmodifier", 1).real();
        keep(playerId, ".wavemeter.warningmodifier", clamp(factor * by, 0.5, 2));
    };
    // Two seconds late multiply the factor by 1.15, and four seconds of waiting by 0.8. Up to 0.3
    // seconds late or 1.5 seconds early change nothing. One step stays between 0.7 and 1.3, the
    // factor itself between 0.5 and 2.
    if (timeSinceWaveStart > 0.3) change(std::min(1.3, 1 + timeSinceWaveStart * 0.075));
    if (timeSinceHome > 1.5) change(std::max(0.7, 1 - timeSinceHome * 0.05));
}

// ---- the wave ----

void WaveMeter::waveBegins() {
    if (!isVisibleInTree()) return;
    // Ends a warning that is still blinking and puts the light out, so the first `switchFlare`
    // lights the icon.
    stopFlare();
    alarms = 0;
    switchFlare();
    waveStarted = true;
    if (homeAfterWarning) adaptWarning();
}

void WaveMeter::waveEnds(bool changed) {
    if (!isVisibleInTree()) return;
    // The sound plays only once, even if several players of the team sit at this machine.
    auto local = Tarrows->local.getAllFromTeam(teamId);
    // `changed` is false if there was no wave before, and then nothing has ended that needs a
    // sound.
    if (changed && showsWaves && !local.empty() && local[0]->playerId == playerId)
        after(1, [this] { waveEndSound->play(); });
    stopFlare();
    // Without this reset, `warnInTime` would stay silent before the next wave.
    warned = homeAfterWarning = waveStarted = false;
    timeSinceHome = timeSinceWaveStart = 0;
    removePathToKolv();
}

// During a wave the icon blinks with an alarm, which gets softer after a while. While a player of the team is
// in a station, the icon stays lit, without an alarm.
void WaveMeter::switchFlare() {
    constexpr int LOUD_ALARMS = 5;
    bool calm = oneInsideStation();
    // Returning without a new timer ends the blinking.
    if (!isWavePresent()) return setFlare(false);
    // From here on `flare` is the new state: lit for 0.1 seconds with an alarm, then dark for 0.9,
    // so one alarm a second. The sixth is the first soft one. A stay in a station resets the
    // count, so the alarms are loud again afterwards.
    setFlare(calm || !flare);
    if (calm)
        alarms = 0;
    else if (flare)
        Audio->sound(++alarms > LOUD_ALARMS ? "alarm_goes_on" : "alarm");
    double next = calm ? 0.3 : flare ? 0.1 : 0.9;
    flareTimer = &tween().wait(next).call([this] { switchFlare(); });
}
void WaveMeter::stopFlare() {
    if (flareTimer) flareTimer->kill();
    setFlare(false);
}
void WaveMeter::pauseChanged() {
    // Holds the blinking, and with it the alarms, for as long as the game is paused.
    if (flareTimer) GameWorld->paused ? flareTimer->pause() : flareTimer->resume();
}

// ---- the line that shows a Tarrow the way home ----

void WaveMeter::showPathToKolv(Tarrow* from) {
    Map* mine = Level->map;
    if (!mine || !from) return;
    constexpr double TILE = GameWorldService::TILE_SIZE;
    Vec2 entrance = Vec2(Utils::getKolvPosition(from->teamId).x, 0) + Const::TILE_OFFSET;
    // Tries starting points around the Tarrow until one of them has a path. If none has, a line
    // shown earlier stays as it is.
    for (Vec2 offset : Const::PATHFINDING_OFFSETS) {
        auto path = mine->findPath(from->globalPosition() + offset, entrance - Vec2(0, TILE), from->teamId);
        if (!path) continue;
        removePathToKolv();
        auto line = makeScene<Line>("content/hud/wavemeter/PathHome");
        line->points = std::move(*path);
        line->points.push_back(entrance - Vec2(0, 3 * TILE));
        // The line goes into the map instead of this meter, because its points are positions in
        // the world.
        Level->map->add(line);
        Style->init(line);
        line->tween().fromTo(line, "opacity", 0.0, 0.6, 0.4);
        pathLine = line;
        return;
    }
}

void WaveMeter::removePathToKolv() {
    Line* line = pathLine;
    if (!line) return;
    line->tween().to(line, "opacity", 0.0, 0.4).wait(0.1).call([line] { line->free(); });
    // Forgotten at once, though the line still fades for a moment: another call then does nothing,
    // and a new line can already be shown.
    pathLine = nullptr;
}
