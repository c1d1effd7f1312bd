// Teaches a player the key of the probe, once the Tarrow is in the mine.
#pragma once
#include "content/tutorials/Tutorial.h"

class ProbeTutorial : public Tutorial {
    NODE(ProbeTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;

private:
    void chargesChanged(int now, int before);
};
