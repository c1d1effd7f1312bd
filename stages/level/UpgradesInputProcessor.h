// Handles a player's input in the upgrade tree.
#pragma once
#include "systems/input/InputProcessor.h"

class TechPanel;
class TechTreePopup;

class UpgradesInputProcessor : public InputProcessor {
    NODE(UpgradesInputProcessor, InputProcessor)
public:
    Weak<TechTreePopup> popup;
    Weak<TechPanel> lastPanel; // gets the focus back when something over the tree has closed
    Signal<> buyUpgrade;

    void handleStart() override;
    void handleStop() override;
    void becameLeaf() override;
    void notLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
};
