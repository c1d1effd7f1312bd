// Teaches a player with a blaster its key, once there is rock around.
#pragma once
#include "content/tutorials/Tutorial.h"

class SuitBlasterTutorial : public Tutorial {
    NODE(SuitBlasterTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;

private:
    void chargeChanged(double now, double before);
};
