// Teaches a player who wears a teleporter to set down its eye.
#pragma once
#include "content/tutorials/Tutorial.h"

class OneWayTeleporterTutorial : public Tutorial {
    NODE(OneWayTeleporterTutorial, Tutorial)
public:
    void onReady() override;
    void processConfirm(double dt) override;
};
