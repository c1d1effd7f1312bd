/*
 * Keeps the gadget of a free place and shows its title, or a general text if the id is empty.
 */
#include "stages/loadout/FreeGadgetChoice.h"

REGISTER(FreeGadgetChoice, c) {}

void FreeGadgetChoice::onBuilt() {
    Super::onBuilt();
    join("additional-gadget-choice");
}
void FreeGadgetChoice::setGadget(const std::string& gadget) {
    gadgetId = gadget;
    std::string icon = "content/icons/" + gadget;
    Shared<Texture> picture;
    // If there is no such icon, picture stays empty and the title is still shown.
    if (!gadget.empty() && Texture::exists(icon)) picture = Texture::load(icon);
    setChoice(gadget.empty() ? "loadout.gadget.additional.desc" : "upgrades." + gadget + ".title", id,
              picture);
}
