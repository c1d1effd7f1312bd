// The shield in the HUD: an upright bar that is longer the better the shield is, over it the uses that are
// left of its ability, and in it what an overcharge adds.
#pragma once
#include "content/hud/HudElement.h"

class AnimatedSprite;
class Sprite;

class ShieldHud : public HudElement {
    NODE(ShieldHud, HudElement)
public:
    void init() override;
    void onBuilt() override;

private:
    void showUpTo(std::string part, int count);
    void setUses(int uses);
    void setStage(int bought);
    double of(std::string_view key) const { return Data->ofOr(teamId, key, 0).real(); }
    void layOut(); // for its level and the ability's uses
    void showStrength();
    void showAbility(double left, double before);
    void fill(Sprite* part, double share);

    int stage = 1, chargePixels = 0;
    double longestAbility = 0;
    Node2D* bar = nullptr;
    Sprite *shieldFilling = nullptr, *overchargeFilling = nullptr, *abilityFilling = nullptr;
    AnimatedSprite *overchargeOverlay = nullptr, *laststandOverlay = nullptr;
};
