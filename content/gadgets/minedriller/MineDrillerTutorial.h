// Teaches players to move a side driller.
#pragma once
#include "content/tutorials/Tutorial.h"

class MineDrillerTutorial : public Tutorial {
    NODE(MineDrillerTutorial, Tutorial)
public:
    void onReady() override;
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;
};
