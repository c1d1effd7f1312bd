// For exhibitions: counts down when nobody has touched anything for a while, then returns to the title.
#pragma once
#include "engine/ui/Container.h"

class Label;

class AbandonedPopup : public CentreBox {
    NODE(AbandonedPopup, CentreBox)
public:
    void fadeIn();
    void fadeOut();
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    double cooldown = 10; // seconds until the title appears
    bool done = true;     // true: no countdown is running
    Label* labelTime = nullptr;
};
