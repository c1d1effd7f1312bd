#include "content/gamemode/relichunt/Relichunt.h"
#include "content/gadgets/cobaltbomb/CobaltBomb.h"
#include "content/gamemode/relichunt/RunFinishedPopup.h"
#include "content/monster/waves/Monsters.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/Vignette.h"
#include "engine/input/Input.h"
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
#include "systems/data/Kinds.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(Relichunt, c) {}

namespace {
constexpr double UNTIL_FINAL_ACT = 3, FINALE = 5; // seconds
constexpr int LENIENT_WAVES = 3;                  // for so many, a battle that stalls brings no others
bool isHostile() { return GameWorld->isUpgradeLimitAvailable("team1.hostile"); }
void eachDirector(auto call) { tree().each<Monsters>("monster-manager", call); }
void stopNights() {
    eachDirector([](Monsters& monsters) { monsters.disabled = true; });
}
} // namespace

void Relichunt::init() {
    for (auto key : {"inventory.floatingrelic", "team1.inventory.relic", "team1.kolv.health",
                     "team1.monsters.wavepresent", "team1.monsters.cycle", "game.over"})
        Data->listen(this, key);
    Achievements->addIfOpen(this, "RELICHUNT_SPEEDY", "team1");
    if (Network->is_server()) return;
    Data->full_sync_received.connect(this, &Relichunt::catchUp);
    catchUp();
}

// What a lost run has left behind helps in the next one.
void Relichunt::afterInitialized() {
    std::string& kept = GameWorld->gadgetToKeep;
    if (Network->multiplayer_mode != OFFLINE_SINGLEPLAYER || kept.empty()) return;
    if (GameWorld->keptGadgetUsed) return kept.clear();
    if (!GameWorld->isUpgradeAddable(kept, "team1")) return;
    auto gadget = Data->find(Data->gadgets, kept);
    GameWorld->addUpgrade(gadget && isWorn(*gadget) ? "player1." + kept : kept, "team1");
    Data->changeByInt("team1.inventory.gadget", -1);
    GameWorld->keptGadgetUsed = true;
    Logger->info("Consuming the kept gadget from the last relichunt run: " + kept);
}

void Relichunt::propertyChanged(const std::string& key, const Value&, const Value& newValue) {
    if (key == "inventory.floatingrelic")
        started = true;
    else if (key == "team1.inventory.relic" && newValue == 1)
        relicReturned();
    else if (key == "team1.kolv.health")
        kolvHealthChanged(newValue.real());
    else if (key == "team1.monsters.wavepresent")
        waveChanged(bool(newValue));
    else if (key == "team1.monsters.cycle") {
        if (Network->is_server() && newValue == LENIENT_WAVES) Data->apply("team1.monsters.antistall", true);
    } else if (key == "game.over" && newValue == "won") {
        after(3, [this] { rewardWin(); });
        win(); // as the host has decided
    }
}

// A client that comes in late gets all properties at once and is told of no change.
void Relichunt::catchUp() {
    bool isHome = Data->ofOr("team1.inventory.relic", 0).real() >= 1;
    started |= isHome || Data->ofOr("inventory.floatingrelic", 0).real() > 0;
    if (isHome) relicReturned();
    waveChanged(bool(Data->ofOr("team1.monsters.wavepresent", false)));
    if (!relicTriggered) kolvHealthChanged(Data->ofOr("team1.kolv.health", 0).real());
}

// ---- how heavy the next wave is: by what was brought home, and how often they came ----

double Relichunt::getRunWeight(std::string_view teamId) {
    if (runWeightOverride != -1) return runWeightOverride;
    auto of = [&](std::string_view key, double otherwise) {
        return Data->ofOr(teamId, key, otherwise).real();
    };
    double weight = 10 + 0.6 * of(".inventory.totaliron", 0) + 2.2 * of(".inventory.totalsand", 0) +
                    1.2 * of(".inventory.totalwater", 0) + 8 * of(".inventory.gadget", 0);
    double cycle = of(".monsters.cycle", 0);
    int difficulty = Level->difficulty(teamId);
    double cycles = roundHalfAway(cycle * ((9 + difficulty) + 0.15 * cycle)) + 2 * cycle;
    weight += cycles * of(".monstermodifiers.cyclesrunweightmodifier", 1) + GameWorld->additionalRunWeight;
    weight *= (1 + 0.1 * difficulty) * of(".monsters.strengthmodfromplayercount", 1);
    return std::max(15.0, weight) * of(".monstermodifiers.totalrunweightmodifier", 1);
}

// ---- the relic is home ----

void Relichunt::relicReturned() {
    if (ended || std::exchange(relicRetrieved, true)) return;
    SaveGame->allow_saving = false;
    fadeRetrievalMusicOut();
    if (Network->is_client()) return;
    if (!isHostile()) return void(win());
    after(UNTIL_FINAL_ACT, [this] {
        if (relicTriggered || ended) return;
        finalActRuns = true;
        eachDirector([](Monsters& monsters) { monsters.startFinalAct(); });
    });
    Data->changeKolvHealth(Data->real("team1.kolv.maxhealth") - Data->real("team1.kolv.health"), "team1");
}

// The end of a wave that was still under way is not that of the last.
void Relichunt::waveChanged(bool present) {
    if (!relicRetrieved || ended) return;
    if (present)
        startDesperation();
    else if (Network->is_server() && (finalActRuns || relicTriggered))
        win();
}

Task Relichunt::win() {
    if (std::exchange(ended, true)) co_return;
    bool hadFinalAct = isHostile();
    GameWorld->handleGameWon();
    Audio->stopMusic(0, 1);
    Level->stage->stopTarrowInput();
    stopNights();
    fadeDesperationOut(true);
    co_await seconds(hadFinalAct ? 3 : 2.5);
    if (StageManager->isSwitchingStage()) co_return;
    Audio->startEnding(0, hadFinalAct && !relicTriggered);
    co_await seconds(4);
    showPanel();
}

// ---- the Kolv falls: before the relic is home that is the end, and afterwards theirs ----

void Relichunt::kolvHealthChanged(double health) {
    showDesperation(health);
    bool stands = health > 0 || Data->ofOr("team1.kolv.maxhealth", 0).real() <= 0; // or is still to come
    if (!stands && !ended) relicRetrieved ? startFinale() : void(lose());
}

void Relichunt::startFinale() {
    if (std::exchange(relicTriggered, true)) return;
    if (Network->is_server()) Data->apply("team1.kolv.healthlocked", true);
    if (auto effects = Level->stage->child<EffectHandler>()) effects->worldVolume = -9;
    auto bomb = makeScene<CobaltBomb>("content/gadgets/cobaltbomb/CobaltBomb");
    bomb->teamId = "team1";
    Level->viewports->addElement(bomb);
    stopNights();
    StageManager->currentStage->fadeOutTime = 2.5;
    Data->unlisten(this, "team1.kolv.health");
    Audio->stopMusic(0, 1);
    Level->stage->stopTarrowInput();
    InputSystem->shake(80, 1, 8);
    focusVignettes(bomb);
    after(FINALE, [] {
        if (Network->is_server()) Data->apply("team1.monsters.wavepresent", false);
    });
}

// All that is left to see is the orb; then it lets the light go.
void Relichunt::focusVignettes(CobaltBomb* bomb) {
    constexpr double LIGHT = 1000, DARK = -100;
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        auto view = Level->viewports->getViewportContainer(tarrow);
        if (!view) continue;
        Vignette* vignette = view->getVignette();
        vignette->forceShow();
        vignette->setTarget(bomb->child<Node2D>("Orbs"), LIGHT);
        vignette->strengthStartY = -450, vignette->strengthEndY = LIGHT;
        vignette->processOnlyForTarget();
        auto reach = [vignette](const Value& y) { vignette->strengthEndY = y.real(); };
        tween()
            .feedValue(LIGHT, DARK, 1, reach, vignette)
            .wait(1)
            .feedValue(DARK, LIGHT, 2.5, reach, vignette);
    }
}

Task Relichunt::lose() {
    ended = true;
    if (musicPlaying) fadeRetrievalMusicOut();
    Level->moveHudOut();
    GameWorld->lost = true;
    co_await seconds(Level->stage->playGameLostAnimation());
    if (Level->stage->stage_ending) co_return; // a guest may still be on its way in
    Audio->sound("lose");
    co_await seconds(0.2);
    if (Level->stage->stage_ending) co_return;
    GameWorld->handleGameLost();
    Audio->startGameOver(1);
    after(5, [this] { showPanel(); });
    co_await seconds(0.5); // whoever still fires has seen nothing yet
    input().unhandled.connect(this, [this](const InputEvent& event) {
        using Kind = InputEvent::Kind;
        bool isPress =
            event.kind == Kind::Key || event.kind == Kind::MouseButton || event.kind == Kind::PadButton;
        if (isPress && event.pressed) showPanel();
    });
}

// ---- what comes of it ----

void Relichunt::showPanel() {
    if (StageManager->isSwitchingStage() || std::exchange(panelShown, true)) return;
    auto panel = makeScene<RunFinishedPopup>("content/gamemode/relichunt/RunFinishedPopup");
    panel->init(Network->is_server());
    Level->stage->showEndingPanel(panel);
}

void Relichunt::rewardWin() {
    const Loadout& loadout = *Level->loadout;
    // Each kind of Tarrow may have looks that are won by a deed.
    auto unlock = [](const std::string& tarrowId, std::string_view deed) {
        std::string skin = traitOf(tarrowId, deed).text();
        if (!skin.empty()) GameWorld->newSkinsToUnlock.push_back(skin);
        return !skin.empty();
    };
    auto unlockHere = [&](std::string_view deed) {
        for (Tarrow* tarrow : Tarrows->local.getAll())
            if (unlock(tarrow->techId, deed)) return;
    };
    std::string size = loadout.modeConfig.get("mapsize").text();
    if (!relicTriggered) {
        Achievements->triggerIfOpen("RELICHUNT_BEATFINALE");
        if (loadout.tarrow()) unlock(loadout.tarrow()->tarrowId, "finaleskin");
    }
    if (Level->difficulty("team1") == 2 && size == "regular-huge" &&
        !bool(loadout.modeConfig.get("world-modifiers")))
        unlockHere("hardestskin");
    if (GameWorld->is_coop() && !isHostile()) unlockHere("coopskin");
    constexpr std::pair<std::string_view, std::string_view> SIZES[] = {
        {"regular-small", "RELICHUNT_MAPSMALL"},
        {"regular-medium", "RELICHUNT_MAPMEDIUM"},
        {"regular-large", "RELICHUNT_MAPLARGE"}};
    for (auto [name, achievement] : SIZES)
        if (size == name) Achievements->triggerIfOpen(achievement);
}
