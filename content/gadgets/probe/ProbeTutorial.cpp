/*
 * Triggers the probe's hint once its Tarrow is below y = 100, and confirms it when the player's
 * charges drop; a refill raises the number and so does not confirm it.
 */
#include "content/gadgets/probe/ProbeTutorial.h"
#include "content/tarrow/Tarrow.h"

REGISTER(ProbeTutorial, c) {}

void ProbeTutorial::onReady() {
    splitTutorialText("level.tutorial.probe.popup_1", "Label1", "Label2");
    if (tarrow)
        Data->follow(this, tarrow->playerId + ".probe.chargesremaining", &ProbeTutorial::chargesChanged);
}
bool ProbeTutorial::processTrigger(double) {
    constexpr double IN_THE_MINE_Y = 100;
    return tarrow && tarrow->position().y > IN_THE_MINE_Y;
}
void ProbeTutorial::chargesChanged(int now, int before) {
    if (now < before) confirm();
}
