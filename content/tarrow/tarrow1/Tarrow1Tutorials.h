// Hints for new players with the flying driller: how to pick things up, and how to drop them.
#pragma once
#include "content/tutorials/Tutorial.h"

class Tarrow1PickupTutorial : public Tutorial {
    NODE(Tarrow1PickupTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};

class Tarrow1DropTutorial : public Tutorial {
    NODE(Tarrow1DropTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;

private:
    size_t carriedBefore = 0;
};
