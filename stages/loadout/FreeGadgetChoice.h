// The panel of one free place for a gadget. The rules ask it what it shows, so that no gadget is taken twice.
#pragma once
#include "game/loadout/AdditionalGadgetChoice.h"
#include "stages/loadout/LoadoutChoice.h"

class FreeGadgetChoice : public LoadoutChoice, public AdditionalGadgetChoice {
    NODE(FreeGadgetChoice, LoadoutChoice)
public:
    void setGadget(const std::string& id);
    void onBuilt() override;
};
