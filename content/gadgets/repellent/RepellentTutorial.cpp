/*
 * Starts while the player's Tarrow is inside the Kolv, but not in a station, and the growth has
 * reached 1. It confirms as soon as the team's wave delay is above 0.
 */
#include "content/gadgets/repellent/RepellentTutorial.h"
#include "content/tarrow/Tarrow.h"

REGISTER(RepellentTutorial, c) {}

void RepellentTutorial::onReady() {
    splitTutorialText("level.tutorial.repellent.popup_2", "Label1", "Label2");
}
bool RepellentTutorial::processTrigger(double) {
    return tarrow && tarrow->getIsInsideKolv() && !tarrow->isInsideStation &&
           Data->ofOr(teamId(), ".repellent.currentgrowth", 0).real() >= 1;
}
void RepellentTutorial::processConfirm(double) {
    if (Data->ofOr(teamId(), ".monsters.wavedelay", 0).real() > 0) confirm();
}
