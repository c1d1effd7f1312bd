// The charges of a player's ore packer in the HUD, as clasps around a ring.
#pragma once
#include "content/hud/HudElement.h"

class ResourcePackerHud : public HudElement {
    NODE(ResourcePackerHud, HudElement)
public:
    void init() override;

private:
    void showCharges();
};
