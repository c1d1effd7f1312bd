// Where charges come from, and what they do.
#pragma once
#include "content/tutorials/Tutorial.h"

class BlastMiningTutorial : public Tutorial {
    NODE(BlastMiningTutorial, Tutorial)
public:
    void onReady() override;
    bool process_trigger(double dt) override;
    void process_confirm(double dt) override;

private:
    bool hasPack() const;
};
