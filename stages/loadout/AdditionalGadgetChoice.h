// The panel for a gadget that players bring to an assignment. No gadget can be chosen twice.
#pragma once
#include "game/loadout/GadgetPlace.h"
#include "stages/loadout/LoadoutChoice.h"

class AdditionalGadgetChoice : public LoadoutChoice, public GadgetPlace {
    NODE(AdditionalGadgetChoice, LoadoutChoice)
public:
    void setGadget(const std::string& id);
    void onBuilt() override;
};
