#include "content/kolv/tutorials/StationTutorial.h"
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "engine/ui/Picture.h"
#include "game/Level.h"

REGISTER(StationTutorial, c) {}

void StationTutorial::onReady() {
    showSeat();
    splitTutorialText("level.tutorial.station.popup_2", "Label1", "Label2");
    splitTutorialText("level.tutorial.station.popup_4", "Label3", "Label4");
    splitTutorialText("level.tutorial.station.popup_5", "Label5", "Label6");
}

bool StationTutorial::process_trigger(double) {
    return bool(Data->ofOr(teamId(), ".monsters.wavepresent", false));
}
void StationTutorial::process_confirm(double) {
    if (tarrow && tarrow->isInsideStation) confirm();
}

// The seat as this kind of Kolv has it.
void StationTutorial::showSeat() {
    Kolv* kolv = tarrow ? Level->getKolv(tarrow->teamId) : nullptr;
    std::string own = kolv ? "content/kolv/" + kolv->techId + "/station/single" : "";
    descendant<Picture>("Station")->setPicture(
        Texture::load(Texture::exists(own) ? own : "content/kolv/station/single"));
}
