// Teaches players to eat a ripe fruit.
#pragma once
#include "content/tutorials/Tutorial.h"

class FruitTutorial : public Tutorial {
    NODE(FruitTutorial, Tutorial)
public:
    void onReady() override;
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;
};
