// A gadget of the Kolv in the HUD: an upright bar, which grows with the gadget's level. Above it stand the
// uses left of the gadget's ability; the bar also shows how long that ability still lasts.
#pragma once
#include "content/hud/HudElement.h"

class AnimatedSprite;
class Sprite;

class BarHud : public HudElement {
    NODE(BarHud, HudElement)
public:
    std::string techId; // prefix of the gadget's properties, and name of the folder with its pictures

    void init() override;
    void onBuilt() override;

protected:
    double of(std::string_view key) const {
        return Data->ofOr(teamId, "." + techId + std::string(key), 0).real();
    }
    void fill(Sprite* part, double share); // fills this share of the bar, from its lower end up
    virtual void showFilling() = 0;        // shows how full the bar is; also called when its length changes

    Node2D* bar = nullptr;
    AnimatedSprite *overchargeOverlay = nullptr, *abilityOverlay = nullptr;

private:
    void showUpTo(std::string part, int count);
    void setUses(int uses);
    void setStage(int bought);
    void layOut(); // fits the bar to the gadget's level and its ability's uses
    void showAbility(double left, double before);

    int stage = 1, chargePixels = 0;
    double longestAbility = 0;
    Sprite* abilityFilling = nullptr;
};
