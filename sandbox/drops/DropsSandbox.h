// Iron to tow about: as much of it as F4 is held for.
#pragma once
#include "sandbox/shared/SteeredTrial.h"

class DropsSandbox : public SteeredTrial {
    NODE(DropsSandbox, SteeredTrial)
public:
    void frame(double dt) override;
};
