/*
 * Shows the title and icon of the gadget it is given, or a general text without an icon if the id
 * is empty.
 */
#include "stages/loadout/AdditionalGadgetChoice.h"
#include "systems/data/Data.h"

REGISTER(AdditionalGadgetChoice, c) {}

void AdditionalGadgetChoice::onBuilt() {
    Super::onBuilt();
    join("additional-gadget-choice");
}
void AdditionalGadgetChoice::setGadget(const std::string& gadget) {
    gadgetId = gadget;
    if (gadget.empty()) return setChoice("loadout.gadget.additional.desc", id, {});
    setChoice("upgrades." + gadget + ".title", id, Data->loadIconOrFallback("content/icons/" + gadget));
}
