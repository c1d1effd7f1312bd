/*
 * Shows the hint while the player is inside the Kolv, away from the station, and the parent gadget
 * can take an overcharge; it is confirmed once that gadget is overcharged, no matter which player
 * did it.
 */
#include "content/gadgets/orchard/OverchargeTutorial.h"
#include "content/gadgets/PrimaryGadget.h"
#include "content/tarrow/Tarrow.h"

REGISTER(OverchargeTutorial, c) {}

void OverchargeTutorial::onReady() {
    splitTutorialText("level.tutorial.overcharge.popup_2", "Label1", "Label2");
    splitTutorialText("level.tutorial.overcharge.popup_3", "Label3", "Label4");
}
bool OverchargeTutorial::processTrigger(double) {
    auto gadget = as<PrimaryGadget>(tutorialParent);
    return gadget && gadget->canOvercharge() && tarrow && tarrow->getIsInsideKolv() &&
           !tarrow->isInsideStation;
}
void OverchargeTutorial::processConfirm(double) {
    if (auto gadget = as<PrimaryGadget>(tutorialParent); gadget && gadget->isOvercharged()) confirm();
}
