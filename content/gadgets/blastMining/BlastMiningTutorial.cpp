/*
 * Shows the popup about charges while the station has one ready and the player is inside the kolv
 * but outside the station, and confirms it once that charge is gone.
 */
#include "content/gadgets/blastMining/BlastMiningTutorial.h"
#include "content/gadgets/blastMining/MiningStation.h"
#include "content/tarrow/Tarrow.h"

REGISTER(BlastMiningTutorial, c) {}

void BlastMiningTutorial::onReady() {
    splitTutorialText("level.tutorial.blastmining.popup_1", "Label1", "Label2");
}
bool BlastMiningTutorial::hasPack() const {
    auto station = as<MiningStation>(tutorialParent);
    // A parent that is no MiningStation counts as having no pack.
    return station && station->hasMine;
}
bool BlastMiningTutorial::process_trigger(double) {
    return hasPack() && tarrow && tarrow->isInsideKolv && !tarrow->isInsideStation;
}
void BlastMiningTutorial::process_confirm(double) {
    if (!hasPack()) confirm();
}
