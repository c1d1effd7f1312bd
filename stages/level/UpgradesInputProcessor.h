// A player looks through the upgrade tree.
#pragma once
#include "systems/input/InputProcessor.h"

class TechPanel;
class TechTreePopup;

class UpgradesInputProcessor : public InputProcessor {
    NODE(UpgradesInputProcessor, InputProcessor)
public:
    Weak<TechTreePopup> popup;
    Weak<TechPanel> lastPanel; // had the focus when something else came before it
    Signal<> buyUpgrade;

    void handleStart() override;
    void handleStop() override;
    void becameLeaf() override;
    void notLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
};
