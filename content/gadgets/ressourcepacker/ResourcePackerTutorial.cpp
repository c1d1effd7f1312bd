#include "content/gadgets/ressourcepacker/ResourcePackerTutorial.h"
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/tarrow/Tarrow.h"

REGISTER(ResourcePackerTutorial, c) {}

void ResourcePackerTutorial::onReady() {
    splitTutorialText("level.tutorial.resourcepacker.popup_1", "Label1", "Label2");
}
bool ResourcePackerTutorial::process_trigger(double) {
    return tarrow && tarrow->focussedCarryable && tarrow->focussedCarryable->carryableType == "resource";
}
void ResourcePackerTutorial::process_confirm(double) {
    tree().each<PackedDrop>("drops", [this](PackedDrop&) { confirm(); });
}
