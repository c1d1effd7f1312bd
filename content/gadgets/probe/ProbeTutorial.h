// Teaches a player with a probe its key, once there is rock around.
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
