// Shows how often the yard's parasites can still be let loose in this wave.
#pragma once
#include "content/hud/HudElement.h"

class DroneYardHud : public HudElement {
    NODE(DroneYardHud, HudElement)
public:
    void init() override;

private:
    void showUpTo(std::string part, int count);
    void setUses(int uses);
};
