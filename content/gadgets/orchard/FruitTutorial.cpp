#include "content/gadgets/orchard/FruitTutorial.h"
#include "content/tarrow/Tarrow.h"

REGISTER(FruitTutorial, c) {}

void FruitTutorial::onReady() { splitTutorialText("level.tutorial.fruit.popup_2", "Label1", "Label2"); }
bool FruitTutorial::process_trigger(double) {
    return tarrow && tarrow->getIsInsideKolv() && !tarrow->isInsideStation &&
           Data->ofOr(teamId(), ".orchard.currentgrowth", 0).real() >= 1;
}
void FruitTutorial::process_confirm(double) {
    if (tarrow && Data->ofOr(tarrow->playerId, ".orchard.remainingbuffduration", 0).real() > 0) confirm();
}
