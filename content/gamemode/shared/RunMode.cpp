#include "content/gamemode/shared/RunMode.h"
#include "content/gamemode/shared/RunFinishedPopup.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/RunState.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

REGISTER(RunMode, c) {}

void RunMode::init() { Data->follow(this, "game.ending", &RunMode::hearEnd); }

void RunMode::end(const std::string& how) {
    if (ended || !Network->isServer() || SaveGame->currentLoadingSavegame) return;
    SaveGame->allowSaving = false;
    beforeEnd();
    Data->apply("game.ending", how);
}
// Each full copy of the properties that a client gets repeats this call: only the first one counts.
void RunMode::hearEnd(const std::string& how) {
    if (!how.empty() && !std::exchange(ended, true)) play(how);
}

bool RunMode::isLevelRunning() { return Level->stage && !Level->stage->stageEnding; }

Task RunMode::lose(Dict report) {
    Level->moveHudOut();
    GameWorld->lost = true;
    if (Network->isServer()) SaveGame->deleteAutosave(); // or players could quit now and undo the defeat
    if (!co_await rest(Level->stage->playGameLostAnimation())) co_return;
    Audio->sound("lose");
    if (!co_await rest(0.2)) co_return;
    GameWorld->handleGameLost(report);
    Audio->startGameOver(1);
    after(5, [this] { showPanel(); });
    co_await seconds(0.5); // players may still be firing, and from now on a press opens the panel at once
    input().unhandled.connect(this, [this](const InputEvent& event) {
        using Kind = InputEvent::Kind;
        bool isPress =
            event.kind == Kind::Key || event.kind == Kind::MouseButton || event.kind == Kind::PadButton;
        if (isPress && event.pressed) showPanel();
    });
}

void RunMode::stopNights() { tellEnd("monster-manager"); }
void RunMode::sendMonstersHome(const std::string& teamId) { tellEnd(teamId + "-monster"); }

// Called as the final panel opens: ends all fights, and stops all machines in the mine.
void RunMode::closeRun() {
    stopNights();
    for (auto& [team, kolv] : Level->kolvsByTeamId) {
        if (kolv) kolv->quit("lostL"); // or a Kolv that still stands would collapse now
        tellEnd(team);
    }
    for (Node* machine : tree().group("mineshaft")) machine->setStill(true);
    if (Level->drops) Level->drops->setStill(true); // some machines, such as drillbots, are drops
    for (Tarrow* tarrow : Tarrows->getAll()) tarrow->setStill(true);
}

void RunMode::unlockSkin(const std::string& tarrowId, std::string_view deed) {
    std::string skin = traitOf(tarrowId, deed).text();
    if (!skin.empty()) GameWorld->newSkinsToUnlock.push_back(skin);
}
void RunMode::unlockSkinHere(std::string_view deed) {
    for (Tarrow* tarrow : Tarrows->local.getAll())
        if (!traitOf(tarrow->techId, deed).text().empty()) return unlockSkin(tarrow->techId, deed);
}

void RunMode::showPanel() {
    if (!isLevelRunning() || std::exchange(panelShown, true)) return;
    closeRun();
    Level->stage->showEndingPanel(makePanel());
}
EndingPanel* RunMode::makePanel() {
    std::string folder = scenePath().substr(0, scenePath().rfind('/'));
    auto panel = makeScene<RunFinishedPopup>(folder + "/RunFinishedPopup");
    panel->init(Network->isServer());
    return panel;
}
