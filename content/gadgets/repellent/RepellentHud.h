// The repellent in the HUD: how far the brew is. It turns bright when it can be let out.
#pragma once
#include "content/gadgets/BarHud.h"

class RepellentHud : public BarHud {
    NODE(RepellentHud, BarHud)
public:
    void init() override;

private:
    void showFilling() override;
};
