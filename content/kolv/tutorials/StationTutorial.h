// The hint for the first monsters: where to sit down and fight them.
#pragma once
#include "content/tutorials/Tutorial.h"

class StationTutorial : public Tutorial {
    NODE(StationTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;

private:
    void showSeat();
};
