// Water makes the gadget in the hall stronger, whichever the team has taken along.
#pragma once
#include "content/tutorials/Tutorial.h"

class OverchargeTutorial : public Tutorial {
    NODE(OverchargeTutorial, Tutorial)
public:
    void onReady() override;
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;
};
