// Who has a way back learns to leave an eye for it.
#pragma once
#include "content/tutorials/Tutorial.h"

class OneWayTeleporterTutorial : public Tutorial {
    NODE(OneWayTeleporterTutorial, Tutorial)
public:
    void onReady() override;
    void process_confirm(double dt) override;
};
