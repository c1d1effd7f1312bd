// The way back in the HUD: an eye that opens while the teleporter rests, and glows while one waits in the
// mine.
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
