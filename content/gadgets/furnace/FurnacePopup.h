// Asks a player which fuel to burn. The popup stays open, so that the player can add several lumps.
#pragma once
#include "content/gadgets/GadgetPopup.h"
#include "content/gadgets/furnace/Fuel.h"

class FurnaceStation;

class FuelOption : public PopupOption {
    NODE(FuelOption, PopupOption)
public:
    void setType(const Fuel& fuel, const std::string& teamId);
    std::string resource() const { return fuel->resource; }

private:
    void updatePanel();
    const Fuel* fuel = nullptr;
    std::string teamId;
};

class FurnacePopup : public GadgetPopup {
    NODE(FurnacePopup, GadgetPopup)
public:
    // Opens the popup in the view of the Tarrow's player. False if that player has no view here.
    static bool open(FurnaceStation* furnace, Tarrow* tarrow);

protected:
    void chose(PopupOption& option) override;
    void closed() override;

private:
    Weak<FurnaceStation> furnace;
};
