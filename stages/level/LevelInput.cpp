// Input of the local players, and pauses.
//
// A single player may pause at any time. All other games pause only while every machine has its menu open.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/kolv/station/StationInputProcessor.h"
#include "content/kolv/station/StationPopup.h"
#include "content/shared/Overlay.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowInputProcessor.h"
#include "content/techtree/TechTreePopup.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/WorldCanvas.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunState.h"
#include "game/Tarrows.h"
#include "stages/level/AbandonedPopup.h"
#include "stages/level/LevelCanvas.h"
#include "stages/level/LevelStage.h"
#include "stages/level/OfferQueue.h"
#include "stages/level/UpgradesInputProcessor.h"
#include "systems/Utils.h"
#include "systems/input/InputSystem.h"
#include "systems/logger/Logger.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

void LevelStage::startInputOf(Tarrow* tarrow, double usesAfter) {
    auto keys = TarrowInputProcessor::makeFor(tarrow);
    keys->usesAfter = usesAfter;
    keys->integrate(this);
}
void LevelStage::startTarrowInput(double usesAfter) {
    if (std::exchange(tarrowInputStarted, true)) return;
    input().arrived.connect(this, &LevelStage::takeSeat);
    for (Tarrow* tarrow : Tarrows->local.getAll()) startInputOf(tarrow, usesAfter);
    if (GameWorld->buildType == Const::EXHIBITION) startStationAbandonedInput();
    Level->activateTutorials();
    tree().each<PlayerCanvas>("player-canvas", [](PlayerCanvas& player) { player.begin(); });
    if (InputSystem->isOutOfFocus()) onFocusLost(); // the player looked at another window during the landing
}
void LevelStage::stopTarrowInput() {
    if (!tarrowInputStarted) return;
    // Ore also arrives in a pause, and may end the run: nobody could end the pause any more.
    pausedByPlayer = false;
    GameWorld->unpause();
    if (abandoned) abandoned->fadeOut(), abandoned->free();
    InputSystem->clearProcessors();
    Level->deactivateTutorials();
}

// At a shared screen, a press on a free device goes on for a player whose pad is gone, or brings back one who
// has left.
void LevelStage::takeSeat(const InputEvent& event) {
    if (!GameWorld->isSplitScreen() || GameWorld->paused || pauseMenuOpen || isRunEnding() ||
        event.isMouse() || !input().begins(event, "ui_select") ||
        Tarrows->getLocalTarrowByDeviceId(event.device()) || Tarrows->getLocalTarrowByDeviceId(ANY_DEVICE))
        return;
    auto pads = input().pads();
    for (Tarrow* tarrow : Tarrows->local.getAll()) {
        if (tarrow->deviceId <= 0 || std::ranges::find(pads, tarrow->deviceId - 1) != pads.end()) continue;
        int player = Utils::encodePlayerId(tarrow->playerId), count = int(Tarrows->local.getCount());
        Network->rpcServer(remote(Lobby.get(), &LobbyService::remove, tarrow->deviceId, count));
        return Lobby->simpleAdd(event.device(), player);
    }
    if (!Network->isOfflineMode())
        return; // over a network, a player who has left joins again, also from another machine
    for (auto& known : Level->loadout->tarrowTemplates)
        if (!Lobby->getMemberByPlayerId(known->playerId))
            return Lobby->simpleAdd(event.device(), Utils::encodePlayerId(known->playerId));
}

// ---- at a station of the Kolv ----

void LevelStage::startStationInput(Tarrow* tarrow, KolvStation* station) {
    auto popup = makeScene<StationPopup>("content/kolv/station/StationPopup");
    showPopup(popup, tarrow);
    auto keys = make<StationInputProcessor>();
    keys->popup = popup;
    keys->tarrow = tarrow;
    keys->station = station;
    keys->deviceId = tarrow->deviceId;
    station->tarrowExitForced.connect(keys, [keys] {
        keys->handleStop();
        keys->desintegrate();
    });
    keys->integrate(this);
}
void LevelStage::startUpgradesInput(Tarrow* tarrow) {
    auto popup = makeScene<TechTreePopup>("content/techtree/TechTreePopup");
    popup->teamId = tarrow->teamId;
    popup->playerId = tarrow->playerId;
    auto keys = make<UpgradesInputProcessor>();
    keys->deviceId = tarrow->deviceId;
    keys->popup = popup;
    keys->buyUpgrade.connect(popup, &TechTreePopup::buyUpgrade);
    if (auto station = as<KolvStation>(tarrow->getStation())) // the upgrades close when the player gets up
        station->seatEnds.connect(keys, &InputProcessor::desintegrate);
    showPopup(popup, tarrow, "TechtreeContainer");
    keys->integrate(this);
}

void LevelStage::startStationAbandonedInput() {
    abandoned = makeScene<AbandonedPopup>("stages/level/AbandonedPopup");
    canvas->addPopup(abandoned);
}

// ---- pauses ----

void LevelStage::pause(bool byPlayer) {
    if (!GameWorld->canPauseGame()) return;
    pausedByPlayer = byPlayer;
    GameWorld->pause();
}
void LevelStage::unpause(bool byPlayer) {
    if (!GameWorld->canPauseGame() || (!byPlayer && pausedByPlayer)) return;
    pausedByPlayer = false;
    GameWorld->unpause();
}

void LevelStage::groupPause() { GameWorld->pause(true); }
void LevelStage::groupUnpause() { GameWorld->unpause(); }

void LevelStage::markPauseOpen() {
    int peer = net().sender();
    if (std::ranges::find(inPauseMenu, peer) == inPauseMenu.end()) inPauseMenu.push_back(peer);
    checkForGroupPause();
}
void LevelStage::markPauseClosed() {
    std::erase(inPauseMenu, net().sender());
    checkForGroupPause();
}

// Pauses the game for all while every connected machine has its menu open.
void LevelStage::checkForGroupPause() {
    auto isIn = [&](int peer) { return std::ranges::find(inPauseMenu, peer) != inPauseMenu.end(); };
    bool all = isIn(HOST) &&
               std::ranges::all_of(Network->clients, [&](auto& client) { return isIn(client->peerId); });
    if (all)
        Network->rpcIfState(remote(this, &LevelStage::groupPause), LEVEL_STAGE_SYNC, HERE_TOO);
    else if (GameWorld->paused && !GameWorld->canPauseGame())
        Network->rpcIfState(remote(this, &LevelStage::groupUnpause), LEVEL_STAGE_SYNC, HERE_TOO);
}

// ---- the menu ----

void LevelStage::openPauseMenu(Tarrow* tarrow) {
    if ((tarrow && offers->isChoosing(tarrow->playerId)) || pauseMenuOpen) return;
    Super::openPauseMenu(tarrow);
    if (pauseMenuOpen && !GameWorld->canPauseGame())
        Network->rpcServer(remote(this, &LevelStage::markPauseOpen));
}
void LevelStage::pauseClosed() {
    if (!GameWorld->canPauseGame()) Network->rpcServer(remote(this, &LevelStage::markPauseClosed));
    Super::pauseClosed();
}

// Opens the pause menu when the window loses the focus or the store's menu opens over the game. Not at the
// end of a run.
void LevelStage::openMenuUnasked() {
    if (tarrowInputStarted && !GameWorld->paused && !isRunEnding())
        later([this] { openPauseMenu(Tarrows->first()); });
}
void LevelStage::onFocusLost() {
    if (Options->pauseWhenOutOfFocus) openMenuUnasked();
}
void LevelStage::steamOverlayToggled(bool active) {
    if (active) openMenuUnasked();
}
void LevelStage::onPadChanged(int pad, bool connected) {
    if (connected) return;
    Tarrow* tarrow = Tarrows->getLocalTarrowByDeviceId(pad + 1);
    if (Options->useGamepad(ANY_DEVICE) && Options->lastGamepadDeviceId == pad)
        tarrow = Tarrows->first(); // a single player may use any device
    if (!tarrow || !tarrowInputStarted || isRunEnding()) return;
    if (!GameWorld->paused && !pauseMenuOpen)
        openPauseMenu(tarrow);
    else if (GameWorld->isSplitScreen())
        withoutPad = tarrow;
}

// If a pad has died while the game was halted, its player's menu opens once the game goes on.
void LevelStage::frame(double) {
    if (!withoutPad || GameWorld->paused || pauseMenuOpen) return;
    Tarrow* tarrow = withoutPad;
    withoutPad = nullptr;
    auto pads = input().pads();
    if (!isRunEnding() && std::ranges::find(pads, tarrow->deviceId - 1) == pads.end()) openPauseMenu(tarrow);
}

// ---- popups ----

void LevelStage::showPopup(Node* popup, const Tarrow* tarrow, const std::string& placement,
                           PopupCanvas where) {
    Node* target = canvas;
    auto view = tarrow && where != GLOBAL ? viewports->getViewportContainer(tarrow) : nullptr;
    if (view && where == PLAYER_WORLD)
        target = view->getPlayerWorldCanvas();
    else if (view && view->getPlayerUICanvas())
        target = view->getPlayerUICanvas();
    else if (tarrow && where == PLAYER_UI)
        Logger->error(formatted("player %s has no player canvas. Cannot show popup.", tarrow->playerId),
                      "LevelStage.showPopup");
    if (Node* place = placement.empty() ? nullptr : target->descendant(placement))
        place->add(popup);
    else if (auto ui = as<PlayerCanvas>(target))
        ui->addPopup(popup);
    else if (auto world = as<WorldCanvas>(target))
        world->addPopup(popup);
    else
        canvas->addPopup(popup);
}

void LevelStage::queueChoice(const std::string& type, const std::string& teamId,
                             const std::string& playerId) {
    offers->queueChoice(type, teamId, playerId);
}

// ---- layers over the views ----

Vignette* LevelStage::getVignette(const Tarrow* tarrow) const {
    auto view = viewports->getViewportContainer(tarrow);
    return view ? view->getVignette() : nullptr;
}

void LevelStage::setGUI(bool shown) {
    tree().each<PlayerCanvas>("player-canvas", [shown](PlayerCanvas& player) { player.setVisible(shown); });
}

void LevelStage::hideOverlays() const {
    for (Tarrow* tarrow : Tarrows->local.getAll())
        viewports->getViewportContainer(tarrow)->getPlayerUICanvas()->overlay->hideOverlay();
}
void LevelStage::showOverlays() const {
    for (Tarrow* tarrow : Tarrows->local.getAll())
        viewports->getViewportContainer(tarrow)->getPlayerUICanvas()->overlay->showOverlay();
}
