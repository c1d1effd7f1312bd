/*
 * Carries out the rules around a relic, driven by the shared properties that `init` follows.
 * Bringing the relic home wins the run at once or, in a hostile run, heals the Kolv and starts a
 * final wave after a delay. The end of that wave wins the run. If the Kolv falls once the relic is
 * home, a finale plays and then clears the wave property, which leads to the same win; before
 * that, its fall is a defeat. Each machine tracks the relic's state for itself, but the host alone
 * decides the end, and `play` then stages it on every peer.
 */
#include "content/gamemode/shared/RelicRun.h"
#include "content/gadgets/cobaltbomb/CobaltBomb.h"
#include "content/monster/waves/Monsters.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/Vignette.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/audio/EffectHandler.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(RelicRun, c) {}

namespace {
constexpr double FINAL_ACT_DELAY_SECONDS = 3, FINALE_SECONDS = 5;
}
bool RelicRun::isHostile() { return GameWorld->isUpgradeLimitAvailable("team1.hostile"); }

void RelicRun::init() {
    Data->follow(this, "inventory.floatingrelic", &RelicRun::setLoose);
    Data->follow(this, "team1.inventory.relic", &RelicRun::relicReturned);
    Data->follow(this, "team1.monsters.wavepresent", &RelicRun::waveChanged);
    Data->follow(this, "game.finale", &RelicRun::startFinale);
    Data->listen(this, "team1.kolv.health");
    // This has to be last: on a client that joins during the ending, it starts the ending, which needs what
    // the calls above have set.
    Super::init();
}

void RelicRun::propertyChanged(const std::string& key, const Value&, const Value& newValue) {
    if (key == "team1.kolv.health") kolvHealthChanged(newValue.real());
}

double RelicRun::weightOf(std::string_view teamId, double base) {
    auto of = [&](std::string_view key, double otherwise) {
        return Data->ofOr(teamId, key, otherwise).real();
    };
    double weight = base + 0.6 * of(".inventory.totaliron", 0) + 2.2 * of(".inventory.totalsand", 0) +
                    1.2 * of(".inventory.totalwater", 0) + 8 * of(".inventory.gadget", 0);
    double cycle = of(".monsters.cycle", 0);
    int difficulty = Level->difficulty(teamId);
    // Grows faster than the cycle itself: cycle 10 at difficulty 0 gives 10 * (9 + 1.5) = 105,
    // plus 20, so 125.
    double cycles = roundHalfAway(cycle * ((9 + difficulty) + 0.15 * cycle)) + 2 * cycle;
    weight += cycles * of(".monstermodifiers.cyclesrunweightmodifier", 1) + GameWorld->additionalRunWeight;
    weight *= (1 + 0.1 * difficulty) * of(".monsters.strengthmodfromplayercount", 1);
    // The floor of 15 applies before the last modifier, so a modifier of 0.5 can still bring the
    // result down to 7.5.
    return std::max(15.0, weight) * of(".monstermodifiers.totalrunweightmodifier", 1);
}

// ---- the relic is home ----

void RelicRun::relicReturned(double relics) {
    // The exchange stands last, so that a call with 0 relics leaves the flag unset. Only the first
    // real return gets past this line.
    if (relics < 1 || hasEnded() || std::exchange(relicRetrieved, true)) return;
    SaveGame->allowSaving = false;
    fadeRetrievalMusicOut();
    // Clients need the flag and the fade above for their own music, but what follows is decided by
    // the host.
    if (Network->isClient()) return;
    if (!isHostile()) return end("won");
    startFinalAct();
    // Adds just what is missing: with a maximum of 4000 and 1500 left, the change is 2500.
    Data->changeKolvHealth(Data->real("team1.kolv.maxhealth") - Data->real("team1.kolv.health"), "team1");
}

void RelicRun::startFinalAct() {
    SaveGame->allowSaving = false;
    after(FINAL_ACT_DELAY_SECONDS, [this] {
        // The Kolv may fall during the delay. The finale then already leads to the win, and no
        // final wave may start beside it.
        if (relicTriggered || hasEnded()) return;
        finalActRuns = true;
        tree().each<Monsters>("monster-manager", [](Monsters& monsters) { monsters.startFinalAct(); });
    });
}

// The run is won with the end of the final wave, not with one that ran when the relic came home.
void RelicRun::waveChanged(bool present) {
    if (hasEnded()) return;
    if (present && relicRetrieved)
        startDesperation();
    else if (!present && (finalActRuns || relicTriggered))
        end("won");
}

Task RelicRun::play(std::string how) {
    if (how == "won") return win();
    if (musicPlaying) fadeRetrievalMusicOut();
    return lose();
}

Task RelicRun::win() {
    bool hadFinalAct = isHostile();
    GameWorld->handleGameWon();
    Audio->stopMusic(0, 1);
    Level->stage->stopTarrowInput();
    stopNights();
    // Has to be forced: without that, the call returns early while `desperationFade` still holds a
    // fade, such as the slow fade-in of a wave that has just begun.
    fadeDesperationOut(true);
    // The panel comes 7 seconds after a win in a hostile run, and 6.5 after any other. Either rest
    // gives false if the level has gone meanwhile, and nothing more may be touched then.
    if (!co_await rest(hadFinalAct ? 3 : 2.5)) co_return;
    Audio->startEnding(0, hadFinalAct && !relicTriggered);
    if (co_await rest(4)) showPanel();
}

void RelicRun::keepRewards() {
    rewardWin(); // may unlock a look, which the next line then awards
    Super::keepRewards();
}
void RelicRun::rewardWin() {
    if (relicTriggered) return;
    Achievements->triggerIfOpen("RELICHUNT_BEATFINALE");
    if (auto first = Level->loadout->tarrow()) unlockSkin(first->tarrowId, "finaleskin");
}

// ---- the Kolv falls: this ends the run, or drops a bomb on all monsters if the relic is home ----

void RelicRun::kolvHealthChanged(double health) {
    // Comes before the checks, as clients also have to adapt their music, and a dead Kolv has to
    // silence it.
    showDesperation(health);
    if (health > 0 || hasEnded() || Network->isClient()) return;
    if (relicRetrieved)
        Data->apply("game.finale", true);
    else
        end("fallen");
}

void RelicRun::startFinale(bool on) {
    // The exchange lets the finale start once on each machine, however often the property arrives.
    if (!on || std::exchange(relicTriggered, true)) return;
    if (Network->isServer()) Data->apply("team1.kolv.healthlocked", true);
    if (auto effects = Level->stage->child<EffectHandler>()) effects->worldVolume = -9;
    auto bomb = makeScene<CobaltBomb>("content/gadgets/cobaltbomb/CobaltBomb");
    bomb->teamId = "team1";
    Level->viewports->addElement(bomb);
    stopNights();
    StageManager->currentStage->fadeOutTime = 2.5;
    Audio->stopMusic(0, 1);
    Level->stage->stopTarrowInput();
    InputSystem->shake(80, 1, 8);
    focusVignettes(bomb);
    // This change ends the run: `waveChanged` sees that no wave is present and, as
    // `relicTriggered` is set, calls `end("won")`.
    after(FINALE_SECONDS, [] {
        if (Network->isServer()) Data->apply("team1.monsters.wavepresent", false);
    });
}

// Darkens all views except for the bomb's orb, and lights them again.
void RelicRun::focusVignettes(CobaltBomb* bomb) {
    constexpr double LIT_END_Y = 1000, DARK_END_Y = -100;
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        auto view = Level->viewports->getViewportContainer(tarrow);
        if (!view) continue;
        Vignette* vignette = view->getVignette();
        vignette->forceShow();
        vignette->setTarget(bomb->child<Node2D>("Orbs"), LIT_END_Y);
        vignette->strengthStartY = -450, vignette->strengthEndY = LIT_END_Y;
        vignette->processOnlyForTarget();
        auto reach = [vignette](const Value& y) { vignette->strengthEndY = y.real(); };
        // Darkens for 1 second, holds for 1 and lights up for 2.5. These 4.5 seconds have to fit
        // into FINALE_SECONDS.
        tween()
            .feedValue(LIT_END_Y, DARK_END_Y, 1, reach, vignette)
            .wait(1)
            .feedValue(DARK_END_Y, LIT_END_Y, 2.5, reach, vignette);
    }
}
