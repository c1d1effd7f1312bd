/*
 * Gives a seated player the keys of the cabin and the panel that goes with them. startFor joins
 * station, Tarrow and popup and hands the keys to the stage. While they are the topmost input the
 * stage is paused and the panel shown; a battle or the upgrade tree takes over from there, and
 * becameLeaf restores both afterwards. giveUpSeat ends the pause and empties the seat.
 */
#include "content/gadgets/remotecontrol/RemoteStationInputProcessor.h"
#include "content/gadgets/remotecontrol/RemoteControlStation.h"
#include "content/gadgets/remotecontrol/RemoteStationPopup.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/scene/Scene.h"
#include "game/CameraBase.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"

REGISTER(RemoteStationInputProcessor, c) {}

void RemoteStationInputProcessor::startFor(RemoteControlStation* station, Tarrow* tarrow) {
    auto keys = make<RemoteStationInputProcessor>();
    keys->station = station, keys->tarrow = tarrow, keys->deviceId = tarrow->deviceId;
    auto view = Level->viewports ? Level->viewports->getViewportContainer(tarrow) : nullptr;
    if (view && view->getPlayerUICanvas()) {
        auto popup = makeScene<RemoteStationPopup>("content/gadgets/remotecontrol/RemoteStationPopup");
        // The popup's onReady builds property names from teamId, so it has to be set before
        // addPopup.
        popup->teamId = station->teamId;
        view->getPlayerUICanvas()->addPopup(popup);
        keys->popup = popup;
    }
    // The seat can also be lost without a key press: forceTarrowExit emits left, and the Tarrow
    // may leave. Both end the keys.
    station->left.connect(keys, &RemoteStationInputProcessor::leave);
    tarrow->leaving.connect(keys, &RemoteStationInputProcessor::leave);
    keys->integrate(Level->stage);
}

void RemoteStationInputProcessor::handleStart() {
    if (popup) popup->moveIn();
}
void RemoteStationInputProcessor::giveUpSeat() {
    if (popup) popup->moveOut(true);
    if (Level->stage) Level->stage->unpause(); // before the calls below, which do nothing in a pause
    // If the keys end because the seat was lost, somebody else may sit there by now, so LEAVE is
    // sent only for the player who still has it.
    if (station && tarrow && station->getTarrowInStation() == tarrow)
        station->use(tarrow, RemoteControlStation::LEAVE);
}

// Called at the start, and again when a battle, the upgrade tree or a menu has been closed.
void RemoteStationInputProcessor::becameLeaf() {
    // Pausing after the seat was given up would undo the unpause in giveUpSeat.
    if (hasLeft() || !station) return;
    if (popup) popup->moveIn(true);
    if (Level->stage) Level->stage->pause();
    if (!Options->useGamepad(deviceId)) InputSystem->changeCursor("default");
    station->closeScreenEffect();
}
void RemoteStationInputProcessor::notLeaf() {
    if (popup) popup->moveOut();
}

bool RemoteStationInputProcessor::buttonEvent(const InputEvent& event) {
    // During the quick ride even ui_cancel does nothing here, so these keys can't end it halfway.
    if (!station || !Level->stage || Level->stage->pauseMenuOpen || station->inRapidAscent()) return false;
    const std::string& teamId = station->teamId;
    // A null upgrade means that the key needs none. A refusal plays the error sound and leaves the
    // panel where it is.
    auto choose = [&](const char* upgrade) {
        bool may = !upgrade || Data->ofOr(teamId, upgrade, false);
        Audio->sound(may ? "gui_move" : "gui_err");
        if (may && popup) popup->moveOut();
        return may;
    };
    if (justPressed(event, "kolv_battle")) {
        choose(nullptr);
        Level->stage->startBattleInput(tarrow, station->kolvStation());
        station->transitionToKolv();
    } else if (justPressed(event, "kolv_upgrades")) {
        if (choose(".stationextension.buyupgrades")) Level->stage->startUpgradesInput(tarrow);
    } else if (justPressed(event, "kolv_ability1")) {
        if (!choose(".stationextension.movetube")) return true;
        // ASCEND is a use like LEAVE and would do nothing in a pause.
        Level->stage->unpause();
        station->use(tarrow, RemoteControlStation::ASCEND);
        if (auto camera = Level->viewports ? Level->viewports->getPlayerCam(tarrow->playerId) : nullptr)
            camera->shake(200, RemoteControlStation::ASCENT_SECONDS);
    } else if (justPressed(event, "ui_cancel")) {
        Audio->sound("gui_cancel");
        desintegrate();
    } else if (justPressed(event, "escape") || justPressed(event, "cheats"))
        return false;
    return true;
}
