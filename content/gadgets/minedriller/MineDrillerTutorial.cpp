/*
 * Shows the hint once the player is near a visible side driller, and confirms it when that driller
 * moves.
 */
#include "content/gadgets/minedriller/MineDrillerTutorial.h"
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/tarrow/Tarrow.h"

REGISTER(MineDrillerTutorial, c) {}

void MineDrillerTutorial::onReady() {
    splitTutorialText("level.tutorial.drillingrig.popup2", "Label1", "Label2");
}
bool MineDrillerTutorial::processTrigger(double) {
    constexpr double NEAR_DISTANCE = 60;
    auto driller = as<SideDriller>(tutorialParent);
    return driller && tarrow && driller->isVisible() &&
           driller->globalPosition().distanceTo(tarrow->globalPosition()) < NEAR_DISTANCE;
}
void MineDrillerTutorial::processConfirm(double) {
    auto driller = as<SideDriller>(tutorialParent);
    // A side driller that is gone also confirms, so the hint can't stay up for nothing.
    if (!driller || driller->isMoving()) confirm();
}
