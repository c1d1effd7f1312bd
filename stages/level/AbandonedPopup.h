// Nobody has touched anything for a while: it counts down, and then the title comes back for the next guest.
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
    double cooldown = 10; // seconds
    bool done = true;     // the countdown is off
    Label* labelTime = nullptr;
};
