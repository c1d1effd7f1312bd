// Teaches players to take the spore into the mine.
#pragma once
#include "content/tutorials/Tutorial.h"

class MushroomTutorial : public Tutorial {
    NODE(MushroomTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;

private:
    bool hadSpore = false;
};
