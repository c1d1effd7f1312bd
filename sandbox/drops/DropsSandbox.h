// Iron to tow about. More of it appears while F4 is held.
#pragma once
#include "sandbox/shared/SteeredTrial.h"

class DropsSandbox : public SteeredTrial {
    NODE(DropsSandbox, SteeredTrial)
public:
    void frame(double dt) override;
};
