// Handles input while a player chooses an offer. It ends when the host has answered.
#pragma once
#include "systems/input/InputProcessor.h"

class GadgetChoicePopup;

class GadgetChoiceInputProcessor : public InputProcessor {
    NODE(GadgetChoiceInputProcessor, InputProcessor)
public:
    GadgetChoiceInputProcessor() { stopWithPredecessor = false; }
    Weak<GadgetChoicePopup> popup;

    void handleStart() override;
    void handleStop() override;
    void becameLeaf() override;
    void notLeaf() override;
    bool buttonEvent(const InputEvent& event) override;
    bool stickMove(const InputEvent&) override { return true; }
    bool mouseMove(const InputEvent&) override { return true; }
};
