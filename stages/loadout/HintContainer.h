// A longer text about the panel above it. Once a player has stayed at that panel for a moment, the panels
// below move down to make room for the text.
//   auto hint = column->add(makeScene<HintContainer>("stages/loadout/HintContainer"));
//   hint->follow(choice, "upgrades.laser.desc");
#pragma once
#include "engine/ui/Control.h"

class LoadoutChoice;
class PanelBox;

class HintContainer : public Control {
    NODE(HintContainer, Control)
public:
    void follow(LoadoutChoice* choice, const std::string& hint); // hint: a text key
    void frame(double dt) override;

private:
    PanelBox* slate = nullptr;
    Weak<LoadoutChoice> choice;
    double grown = 0;
};
