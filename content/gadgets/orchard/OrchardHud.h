// The orchard in the HUD: a sapling that fills as the fruit grows, and shows the fruit once it is ripe. While
// the HUD's player is under the fruit's effect, it empties in another colour. Above it stand the uses of the
// orchard's ability in battle. The second one is blocked until the orchard has been overcharged.
#pragma once
#include "content/hud/HudElement.h"

class Sprite;

class OrchardHud : public HudElement {
    NODE(OrchardHud, HudElement)
public:
    void init() override;
    void onBuilt() override;

private:
    void layOut();
    void showUses();
    void showGrowth(double growth);
    void showBuff(double left);
    void fill();
    int of(std::string_view key) const { return int(Data->ofOr(teamId, key, 0).whole()); }

    double growth = 0, buffDuration = 0, maxBuffDuration = 0; // growth: 0 to 1; the others in seconds
    Node2D* plant = nullptr;
    Sprite *growing = nullptr, *eating = nullptr;
};
