// The charges of a player's probe, one above the other.
#pragma once
#include "content/hud/HudElement.h"

class HudProbeCharges : public HudElement {
    NODE(HudProbeCharges, HudElement)
public:
    void init() override;

private:
    void showUpTo(std::string part, int count);
    void setSlots(int count);
};
