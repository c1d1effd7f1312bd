#include "content/weapons/artillery/tutorial/ArtilleryTutorial.h"
#include "content/weapons/artillery/Artillery.h"

REGISTER(ArtilleryTutorial, c) {}

void ArtilleryTutorial::onReady() {
    splitTutorialText("level.tutorial.artillery.panel1content1", "LabelDesc1_1", "LabelDesc1_2");
    splitTutorialText("level.tutorial.artillery.panel2content1", "LabelDesc2_1", "LabelDesc2_2");
    trigger();
}
void ArtilleryTutorial::process_confirm(double) {
    auto turret = as<Artillery>(tutorialParent);
    if (!turret) return;
    hasThrownFar |= turret->mortarChargeProgression > 0.3;
    hasFired |= turret->isFirstFlakInUse();
    if (hasThrownFar && hasFired) confirm();
}
