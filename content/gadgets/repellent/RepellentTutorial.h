// A full still is there to be let out.
#pragma once
#include "content/tutorials/Tutorial.h"

class RepellentTutorial : public Tutorial {
    NODE(RepellentTutorial, Tutorial)
public:
    void onReady() override;
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;
};
