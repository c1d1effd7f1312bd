/*
 * Lets the hint trigger while the Tarrow is deeper than y = 100, and confirms it once the charge
 * falls.
 */
#include "content/gadgets/suitblaster/SuitBlasterTutorial.h"
#include "content/tarrow/Tarrow.h"

REGISTER(SuitBlasterTutorial, c) {}

void SuitBlasterTutorial::onReady() {
    splitTutorialText("level.tutorial.suitblaster.popup_1", "Label1", "Label2");
    if (tarrow)
        Data->follow(this, tarrow->playerId + ".suitblaster.charge", &SuitBlasterTutorial::chargeChanged);
}
bool SuitBlasterTutorial::processTrigger(double) {
    constexpr double IN_THE_MINE_Y = 100;
    return tarrow && tarrow->position().y > IN_THE_MINE_Y;
}
void SuitBlasterTutorial::chargeChanged(double now, double before) {
    // A rise is only loading, so it confirms nothing.
    if (now < before) confirm();
}
