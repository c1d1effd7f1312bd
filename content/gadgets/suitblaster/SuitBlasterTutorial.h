// Teaches a player the key of the blaster, once the Tarrow is in the mine.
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
