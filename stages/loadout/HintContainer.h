// A longer text beside a panel, in front of what else is there. It appears once a player has stayed at the
// panel for a moment.
//   choice->add(makeScene<HintContainer>("stages/loadout/HintContainer"))->tell("upgrades.laser.desc");
#pragma once
#include "engine/scene/Node2D.h"

class PanelBox;

class HintContainer : public Node2D {
    NODE(HintContainer, Node2D)
public:
    void tell(const std::string& hint); // a text key
    void onBuilt() override;
    void frame(double dt) override;

private:
    PanelBox* slate = nullptr;
    double grown = 0;
};
