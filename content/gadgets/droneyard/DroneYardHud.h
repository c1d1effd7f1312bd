// Shows how often players can still set free the drone yard's parasites, drones that cling to monsters, in
// this wave.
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
