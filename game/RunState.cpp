// A run while it is played, and how it ends: time, pause, counters.
#include "game/RunState.h"
#include "content/kolv/Kolv.h"
#include "game/GameMode.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Listeners.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "systems/achievements/Achievements.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/telemetry/Backend.h"

// ---- time ----

void GameWorldService::frame(double dt) {
    // A kept wave time lasts until the next frame, so changed properties or difficulty show up
    // there at the latest.
    cachedTimeBetweenWaves.clear();
    softPauseCached.clear(); // also between runs, or the next run would begin with old values
    if (!Level->stage || paused || won || lost) return;
    runTime += dt;
    // Each peer counts its own run time, but only the host advances the clocks of the waves.
    if (!Network->isServer()) return;
    for (auto& team : Level->teams) {
        if (Data->flag(team, ".monsters.wavepresent"))
            Data->changeByInt(team + ".monsters.wavePresentTime", dt);
        // Counts only once the run has started, no delay is left and the cooldown is still above
        // zero. A team without a cooldown value counts as if it were 1.
        if (runStarted && Data->real(team, ".monsters.wavedelay") <= 0 &&
            Data->ofOr(team, ".monsters.waveCooldown", 1.0).real() > 0)
            Data->changeByInt(team + ".monsters.gameTimeWithoutDelay", dt);
    }
}

// Additions come before factors. An interval of 60 with 10 additional seconds gives 70, difficulty
// 2 takes off a fifth, which leaves 56, and a modifier of 1.5 makes it 84.
double GameWorldService::getTimeBetweenWaves(const std::string& teamId) {
    auto known = cachedTimeBetweenWaves.find(teamId);
    if (known != cachedTimeBetweenWaves.end()) return known->second;
    // A team's own interval takes precedence over the common one.
    double time = Data->has(teamId, ".monsters.waveinterval") ? Data->real(teamId, ".monsters.waveinterval")
                                                              : Data->real("monsters.waveinterval");
    time += Data->real(teamId, ".monsters.additionalcycletime");
    if (!canPauseGame()) time += Data->ofOr("monsters.additionalWaveIntervalWithoutPause", 0).real();
    time *= 1 - 0.1 * Level->difficulty(teamId);
    time *= Data->ofOr(teamId, ".monsters.wavetimemodifier", 1.0).real();
    return cachedTimeBetweenWaves[teamId] = time;
}

// ---- pause ----

namespace {
// In a pause every node in the group "world" stands still, with everything below it.
void tellPause() {
    for (Node* part : tree().group("world")) part->setStill(GameWorld->paused);
    tree().each<PauseListener>("pauseL", [](auto& listener) { listener.pauseChanged(); });
}
} // namespace

bool GameWorldService::canPauseGame() const { return Network->multiplayerMode == OFFLINE_SINGLEPLAYER; }

void GameWorldService::pause(bool serverForce) {
    // A second call returns here, so listeners are told only of real changes. `serverForce` pauses
    // even where players may not.
    if (paused || (!serverForce && !canPauseGame())) return;
    paused = true;
    tellPause();
    // Otherwise softPaused could still answer false until the next frame.
    softPauseCached.clear();
}
void GameWorldService::unpause() { // softPaused may stay true until the next frame
    if (std::exchange(paused, false)) tellPause();
}

// Most objects ask in every frame, so the answer is kept until the next one.
bool GameWorldService::softPaused(const std::string& teamId) {
    // One lookup both finds and adds: only a new entry has its answer worked out.
    auto [answer, isNew] = softPauseCached.try_emplace(teamId);
    if (isNew) answer->second = paused || gameover || bool(Data->ofOr(teamId, ".monsters.wavebattle", false));
    return answer->second;
}

// ---- the end ----

static bool belongsTo(const Node& node, const std::string& teamOrGroup) {
    Kolv* kolv = Level->getKolv(teamOrGroup);
    return (kolv && (kolv == &node || kolv->isAbove(&node))) ||
           std::ranges::any_of(node.groups(), [&](auto& group) {
               // The dash keeps similar ids apart: "team1" matches the group "team1-monster" but
               // not "team10-monster".
               return group == teamOrGroup || group.starts_with(teamOrGroup + "-");
           });
}
// The mode can report its ending before any of the three flags is set, so both are asked. Without
// a GameMode only the flags count.
bool isRunEnding() {
    auto mode = as<GameMode>(Level->mode);
    return GameWorld->gameover || GameWorld->won || GameWorld->lost ||
           (mode && (mode->hasEnded() || mode->relicTriggered));
}
void tellEnd(const std::string& teamOrGroup) {
    tree().each<LossListener>("lostL", [&](auto& listener) {
        Node* node = as<Node>(&listener);
        // Listeners of other teams stay in the group, and a later call can still reach them.
        if (!teamOrGroup.empty() && !belongsTo(*node, teamOrGroup)) return;
        node->quit("lostL"); // each listener is called only once, even if the run's end is told again
        listener.onGameLost();
    });
}

void GameWorldService::handleGameWon(const Dict&) {
    // The first ending counts: a win after a loss, or a second win, changes nothing.
    if (gameover) return;
    if (auto mode = as<GameMode>(Level->mode)) mode->keepRewards();
    if (Network->isServer()) SaveGame->deleteAutosave(); // a client's own save belongs to another run
    won = gameover = true;
    if (Network->isServer()) Data->apply("game.over", "won");
    Achievements->incrementStat("run_wins");
}

void GameWorldService::handleGameLost(Dict backendData) {
    if (won) return;
    if (Network->isServer()) SaveGame->deleteAutosave();
    auto mode = as<GameMode>(Level->mode);
    backendData.set("runTime", runTime);
    // The weight of "team1" stands for the run; it is 0 if the mode is no GameMode.
    backendData.set("runWeight", mode ? mode->getRunWeight("team1") : 0);
    backendData.set("status", "lost");
    Backend->event("run_finished", backendData);
    Backend->sendBufferedEvents();
    // Set before tellEnd, so that a listener which asks isRunEnding already gets true.
    lost = gameover = true;
    if (Network->isServer()) Data->apply("game.over", "lost");
    tellEnd();
    Achievements->incrementStat("run_losses");
}

// ---- counters ----

void GameWorldService::incrementRunStat(Text type, const std::string& teamId, const Value& amount) {
    // The first call for a key such as "team1." plus the type creates the entry.
    Value& stat = runStats[teamId + "." + std::string(type)];
    stat = amount + stat;
}
void GameWorldService::incrementAchievementStat(Text type, const std::string& playerId, double amount) {
    achievementStats[playerId + "." + std::string(type)] += amount;
}

// True only if the map is not the small one, the mode has the trait "rarecaves" and at least one
// unlockable pet is not yet owned. With no unlockable pets it is false.
bool GameWorldService::isPetUnlockable() const {
    const Loadout& loadout = *Level->loadout;
    bool roomy =
        loadout.modeConfig.get(Const::MODE_CONFIG_MAP_ARCHETYPE, "regular-small") != Const::MAP_SMALL;
    return roomy && traitOf(loadout.modeId, "rarecaves") &&
           std::ranges::any_of(unlockablePets, [&](auto& pet) { return !holds(unlockedPets, pet); });
}
