// A longer text beside a panel. It appears when a player has stayed at the panel for a moment.
//   panels->child("HintContainers")->add(makeScene<HintContainer>(...))->follow(choice,
//   "upgrades.shield.desc");
#pragma once
#include "engine/ui/PanelBox.h"

class LoadoutChoice;

class HintContainer : public PanelBox {
    NODE(HintContainer, PanelBox)
public:
    void follow(LoadoutChoice* choice, const std::string& hint); // hint: a text key
    void frame(double dt) override;

private:
    Weak<LoadoutChoice> choice;
    double grown = 0;
};
