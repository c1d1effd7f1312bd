// A little miner in the HUD that fills up from the boots as the next charge comes, and below it the charges
// that can be used.
#pragma once
#include "content/hud/HudElement.h"

class AnimatedSprite;
class Sprite;

class SuitBlasterHud : public HudElement {
    NODE(SuitBlasterHud, HudElement)
public:
    static constexpr int GUY_HEIGHT = 12;
    void init() override;
    void onBuilt() override;

private:
    void setCharge(double now, double before);
    void setMaxCharge(double most);
    void updateRectPosition(double val);

    double maxCharge = 1;
    Sprite* guy = nullptr;
    AnimatedSprite* backdrop = nullptr;
    Node2D* slots = nullptr;
};
