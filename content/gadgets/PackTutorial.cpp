/*
 * Shows its hint while a finished pack waits and the player is in the Kolv but away from the
 * station, and confirms it once the pack is gone.
 */
#include "content/gadgets/PackTutorial.h"
#include "content/gadgets/PackStation.h"
#include "content/tarrow/Tarrow.h"

REGISTER(PackTutorial, c) { c.field("text", &PackTutorial::text); }

void PackTutorial::onReady() { splitTutorialText(text, "Label1", "Label2"); }
bool PackTutorial::hasPack() const {
    auto station = as<PackStation>(tutorialParent);
    // Without a PackStation as parent this is false, which processConfirm treats like a fetched
    // pack.
    return station && station->isReady;
}
bool PackTutorial::processTrigger(double) {
    return hasPack() && tarrow && tarrow->isInsideKolv && !tarrow->isInsideStation;
}
void PackTutorial::processConfirm(double) {
    if (!hasPack()) confirm();
}
