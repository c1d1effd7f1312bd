// The teleporter in the HUD: an eye that opens while the teleporter recharges, and glows while an eye waits
// in the mine.
#pragma once
#include "content/hud/HudElement.h"

class AnimatedSprite;

class TeleporterHud : public HudElement {
    NODE(TeleporterHud, HudElement)
public:
    void init() override;
    void onBuilt() override;

private:
    void setCooldown(double left, double before);
    void setPlaced(bool isPlaced);
    void onAnimationEnd();
    AnimatedSprite* eye = nullptr;
};
