// Notices at an exhibition that nobody plays any more: there has been no input for a while. It doesn't use up
// any events.
#pragma once
#include "systems/input/InputProcessor.h"

class StationAbandonedInputProcessor : public InputProcessor {
    NODE(StationAbandonedInputProcessor, InputProcessor)
public:
    double baseCountdown = 45; // seconds without input
    Signal<> noInputs, gotInput;

    void becameLeaf() override { isLeaf = true; }
    void notLeaf() override { isLeaf = false; }
    bool buttonEvent(const InputEvent&) override { return wake(); }
    bool stickMove(const InputEvent&) override { return wake(); }
    void frame(double dt) override;

private:
    bool wake();
    double waited = 0;
    bool isLeaf = false;
};
