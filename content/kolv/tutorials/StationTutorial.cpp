#include "content/kolv/tutorials/StationTutorial.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/tarrow/Tarrow.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/ui/Picture.h"
#include "game/Level.h"
#include "game/Tarrows.h"

REGISTER(StationTutorial, c) {}

void StationTutorial::onReady() {
    showSeat();
    splitTutorialText("level.tutorial.station.popup_2", "Label1", "Label2");
    splitTutorialText("level.tutorial.station.popup_4", "Label3", "Label4");
    splitTutorialText("level.tutorial.station.popup_5", "Label5", "Label6");
}

// The hint appears in a wave if no player of the team sits in a station. Kolvs whose turrets fire by
// themselves don't need it.
bool StationTutorial::processTrigger(double) {
    Kolv* kolv = Level->getKolv(teamId());
    return kolv && Data->ofOr(teamId(), ".monsters.wavepresent", false) &&
           std::ranges::none_of(kolv->stations, &KolvStation::getTarrowInStation) &&
           std::ranges::any_of(kolv->getWeapons(),
                               [](auto weapon) { return !weapon->getFireName().empty(); });
}
// The hint is done once any player at this screen has sat down, as the others have seen it.
void StationTutorial::processConfirm(double) {
    if (std::ranges::any_of(Tarrows->local.getAllFromTeam(teamId()), &Tarrow::isInsideStation)) confirm();
}

// Shows the seat of the player's kind of Kolv.
void StationTutorial::showSeat() {
    Kolv* kolv = tarrow ? Level->getKolv(tarrow->teamId) : nullptr;
    std::string own = kolv ? "content/kolv/" + kolv->techId + "/station/single" : "";
    descendant<Picture>("Station")->setPicture(
        Texture::load(Texture::exists(own) ? own : "content/kolv/station/single"));
}
