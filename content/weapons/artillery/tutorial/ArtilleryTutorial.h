// What a newcomer at the third Kolv has to know: the mortar throws farther the longer it is held, and there are guns.
#pragma once
#include "content/tutorials/Tutorial.h"

class ArtilleryTutorial : public Tutorial {
    NODE(ArtilleryTutorial, Tutorial)
public:
    void onReady() override;
    void process_confirm(double dt) override; // both have been tried

private:
    bool hasThrownFar = false, hasFired = false;
};
