// The shield in the HUD: how strong it is, and what an overcharge adds.
#pragma once
#include "content/gadgets/BarHud.h"

class ShieldHud : public BarHud {
    NODE(ShieldHud, BarHud)
public:
    void init() override;

private:
    void showFilling() override;
};
