// Iron to tow about: F4 drops more of it as long as it is held.
#pragma once
#include "sandbox/shared/SteeredTrial.h"

class DropsSandbox : public SteeredTrial {
    NODE(DropsSandbox, SteeredTrial)
public:
    void frame(double dt) override;
};
