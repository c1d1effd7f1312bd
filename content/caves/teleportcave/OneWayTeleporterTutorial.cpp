/*
 * Shows its text on two labels as soon as it is ready, and confirms once the parent teleporter has
 * an eye.
 */
#include "content/caves/teleportcave/OneWayTeleporterTutorial.h"
#include "content/gadgets/onewayteleporter/OneWayTeleporter.h"

REGISTER(OneWayTeleporterTutorial, c) {}

void OneWayTeleporterTutorial::onReady() {
    splitTutorialText("level.tutorial.onewayteleporter2", "Label1", "Label2");
    trigger();
}
void OneWayTeleporterTutorial::processConfirm(double) {
    auto teleporter = as<OneWayTeleporter>(tutorialParent);
    if (teleporter && teleporter->eye()) confirm();
}
