/*
 * Turns the input of a seated player into a battle, the upgrades or getting up. While it is the
 * leaf, its popup is in and the stage is paused; the battle and upgrade inputs are started through
 * the stage. The popup, station and Tarrow are weak references and may vanish at any time, so they
 * are tested before use.
 */
#include "content/kolv/station/StationInputProcessor.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/kolv/station/StationMenus.h"
#include "content/tarrow/Tarrow.h"
#include "engine/input/Input.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/stage/Stage.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"

REGISTER(StationInputProcessor, c) {}

void StationInputProcessor::playKolvSound(const std::string& name) const {
    if (Kolv* kolv = station ? station->kolv() : nullptr) Audio->sound(name + kolv->techId);
}

void StationInputProcessor::handleStart() {
    if (popup) popup->moveIn();
    playKolvSound("enter_station_");
    // Either signal may come first, or both may come; leave() ignores the second.
    if (tarrow) tarrow->leaving.connect(this, &StationInputProcessor::leave);
    if (station) station->seatEnds.connect(this, &StationInputProcessor::leave);
}

void StationInputProcessor::becameLeaf() {
    // Once the seat has been given up, the stage runs again and must not be paused anew.
    if (hasLeft()) return;
    if (popup) popup->moveIn(true);
    if (Level->stage) Level->stage->pause();
    if (!Options->useGamepad(deviceId)) InputSystem->changeCursor("default");
}
void StationInputProcessor::notLeaf() {
    if (popup) popup->moveOut();
}

bool StationInputProcessor::buttonEvent(const InputEvent& event) {
    if (Level->stage && Level->stage->pauseMenuOpen) return false;
    auto choose = [&](const char* sound) {
        Audio->sound(sound);
        if (popup) popup->moveOut();
    };
    bool isClick = event.kind == InputEvent::Kind::MouseButton && event.pressed && event.button == MOUSE_LEFT;
    // Stays empty unless a hint was clicked, so the comparisons below then depend on the keys
    // alone.
    std::string clicked = isClick && popup ? popup->actionAt(input().pointer()) : "";
    if (justPressed(event, "kolv_battle") || clicked == "kolv_battle") {
        choose("gui_move");
        if (Level->stage) Level->stage->startBattleInput(tarrow, station);
    } else if (justPressed(event, "kolv_upgrades") || clicked == "kolv_upgrades") {
        choose("gui_move");
        if (Level->stage) Level->stage->startUpgradesInput(tarrow);
    } else if (justPressed(event, "ui_cancel") || justPressed(event, "ui_down") || clicked == "ui_cancel") {
        getUp();
    } else if (justPressed(event, "escape") || justPressed(event, "cheats"))
        return false;
    return true;
}

// Ends the keys of the seat. A player who keeps holding "down" flies on into the mine.
void StationInputProcessor::getUp() {
    Audio->sound("gui_cancel");
    desintegrate();
}
bool StationInputProcessor::stickMove(const InputEvent& event) {
    if (event.axis != AXIS_LEFT_Y || (Level->stage && Level->stage->pauseMenuOpen))
        return Super::stickMove(event);
    // Someone who arrives with the stick held down stays seated: the first events find stickRested
    // false. Only after a value below the dead zone does the next push down count.
    bool isDown = event.value >= Options->gamepadStickDeadZone;
    if (isDown && stickRested && !desintegrating) getUp();
    stickRested |= !isDown;
    return true;
}

void StationInputProcessor::giveUpSeat() {
    // The popup slides out and is then freed, as nobody needs it after this.
    if (popup) popup->moveOut(true);
    if (Level->stage) Level->stage->unpause();
    playKolvSound("exit_station_");
    // The Tarrow may have left this seat already, for instance when seatEnds led here.
    if (tarrow && tarrow->getStation() == station.get()) tarrow->exitStation();
    if (station) station->exitStation();
}
