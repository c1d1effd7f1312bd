// Teaches players to move a side driller.
#pragma once
#include "content/tutorials/Tutorial.h"

class MineDrillerTutorial : public Tutorial {
    NODE(MineDrillerTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};
