// The repellent in the HUD: it fills while the fluid brews, and turns bright once it can be released.
#pragma once
#include "content/gadgets/BarHud.h"

class RepellentHud : public BarHud {
    NODE(RepellentHud, BarHud)
public:
    void init() override;

private:
    void showFilling() override;
};
