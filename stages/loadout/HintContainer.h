// A slate beside a panel that tells more of it. It comes once a player has stayed there for a moment.
//   panels->child("HintContainers")->add(makeScene<HintContainer>(...))->follow(choice,
//   "upgrades.shield.desc");
#pragma once
#include "engine/ui/PanelBox.h"

class LoadoutChoice;

class HintContainer : public PanelBox {
    NODE(HintContainer, PanelBox)
public:
    void follow(LoadoutChoice* choice, const std::string& hint); // a key
    void frame(double dt) override;

private:
    Weak<LoadoutChoice> choice;
    double grown = 0;
};
