// Teaches players to overcharge the shield, the orchard or another main gadget with water.
#pragma once
#include "content/tutorials/Tutorial.h"

class OverchargeTutorial : public Tutorial {
    NODE(OverchargeTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};
