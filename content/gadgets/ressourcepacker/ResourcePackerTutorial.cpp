/*
 * Starts once the player's Tarrow has a carryable of type "resource" in focus. It confirms as soon
 * as there is a pack of the player's team, no matter which member made it.
 */
#include "content/gadgets/ressourcepacker/ResourcePackerTutorial.h"
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/tarrow/Tarrow.h"

REGISTER(ResourcePackerTutorial, c) {}

void ResourcePackerTutorial::onReady() {
    splitTutorialText("level.tutorial.resourcepacker.popup_1", "Label1", "Label2");
}
bool ResourcePackerTutorial::processTrigger(double) {
    return tarrow && tarrow->focussedCarryable && tarrow->focussedCarryable->carryableType == "resource";
}
void ResourcePackerTutorial::processConfirm(double) {
    tree().each<PackedDrop>("drops", [this](PackedDrop& pack) {
        if (pack.teamId() == teamId()) confirm();
    });
}
