// The panel of one free place for a gadget. The rules ask it what it shows, so that no gadget is taken twice.
#pragma once
#include "game/loadout/GadgetPlace.h"
#include "stages/loadout/LoadoutChoice.h"

class AdditionalGadgetChoice : public LoadoutChoice, public GadgetPlace {
    NODE(AdditionalGadgetChoice, LoadoutChoice)
public:
    void setGadget(const std::string& id);
    void onBuilt() override;
};
