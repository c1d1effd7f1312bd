// Teaches players to release the repellent once enough has been brewed.
#pragma once
#include "content/tutorials/Tutorial.h"

class RepellentTutorial : public Tutorial {
    NODE(RepellentTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};
