// A gadget of the Kolv in the HUD: an upright bar that is longer the better the gadget is, over it the uses
// that are left of its ability, and in it how long that still runs.
#pragma once
#include "content/hud/HudElement.h"

class AnimatedSprite;
class Sprite;

class BarHud : public HudElement {
    NODE(BarHud, HudElement)
public:
    std::string techId; // its properties begin so, and its pictures lie in that folder

    void init() override;
    void onBuilt() override;

protected:
    double of(std::string_view key) const {
        return Data->ofOr(teamId, "." + techId + std::string(key), 0).real();
    }
    void fill(Sprite* part, double share); // from its foot up
    virtual void showFilling() = 0;        // the bar may have another length now

    Node2D* bar = nullptr;
    AnimatedSprite *overchargeOverlay = nullptr, *abilityOverlay = nullptr;

private:
    void showUpTo(std::string part, int count);
    void setUses(int uses);
    void setStage(int bought);
    void layOut(); // for its level and the ability's uses
    void showAbility(double left, double before);

    int stage = 1, chargePixels = 0;
    double longestAbility = 0;
    Sprite* abilityFilling = nullptr;
};
