// Teaches players to eat a ripe fruit.
#pragma once
#include "content/tutorials/Tutorial.h"

class FruitTutorial : public Tutorial {
    NODE(FruitTutorial, Tutorial)
public:
    void onReady() override;
    bool processTrigger(double dt) override;
    void processConfirm(double dt) override;
};
