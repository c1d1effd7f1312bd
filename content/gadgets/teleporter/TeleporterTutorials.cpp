/*
 * Decides when each teleporter hint appears and when it is done. The triggers test where the
 * player is, and the confirm methods test the station or pod that is the hint's parent. If that
 * parent is missing or of another type, the hint confirms itself, as its goal could no longer be
 * reached.
 */
#include "content/gadgets/teleporter/TeleporterTutorials.h"
#include "content/gadgets/teleporter/Teleporter.h"
#include "content/gadgets/teleporter/TeleporterStation.h"
#include "content/tarrow/Tarrow.h"

REGISTER(TeleporterTakeTutorial, c) {}
REGISTER(TeleporterTutorial, c) {}
REGISTER(TeleporterTeleportTutorial, c) {}
REGISTER(TeleporterCarryTutorial, c) {}

void TeleporterTakeTutorial::onReady() {
    splitTutorialText("level.tutorial.teleporter.take", "Label1", "Label2");
}
bool TeleporterTakeTutorial::processTrigger(double) {
    return tarrow && tarrow->isInsideKolv && !tarrow->isInsideStation;
}
void TeleporterTakeTutorial::processConfirm(double) {
    auto station = as<TeleporterStation>(tutorialParent);
    if (!station || !station->hasTeleporter) confirm();
}

Teleporter* TeleporterTutorial::pod() const { return as<Teleporter>(tutorialParent); }
// Pod and player are tested first, as either may be null. A carried pod never counts as near,
// however close it is.
bool TeleporterTutorial::isNear(double reach) const {
    return pod() && tarrow && !pod()->isCarried() &&
           tarrow->globalPosition().distanceTo(pod()->globalPosition()) < reach;
}

void TeleporterTeleportTutorial::onReady() {
    splitTutorialText("level.tutorial.teleporter.teleport1", "Label1", "Label2");
}
void TeleporterTeleportTutorial::processConfirm(double) {
    if (!pod() || pod()->isTeleporting()) confirm();
}

void TeleporterCarryTutorial::onReady() {
    splitTutorialText("level.tutorial.teleporter.carry2", "Label1", "Label2");
    splitTutorialText("level.tutorial.teleporter.carry3", "Label3", "Label4");
}
void TeleporterCarryTutorial::processConfirm(double) {
    if (!pod() || pod()->isCarried()) confirm();
}
