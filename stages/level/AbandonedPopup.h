// For exhibitions: once no player at this machine has touched anything for a while, counts down and returns to
// the title. Pauses don't count.
#pragma once
#include "engine/ui/Container.h"

class Label;
struct InputEvent;

class AbandonedPopup : public CentreBox {
    NODE(AbandonedPopup, CentreBox)
public:
    void fadeOut();
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void hear(const InputEvent& event);
    void fadeIn();
    double idle = 0;      // seconds since the last input
    double cooldown = 10; // seconds until the title appears
    bool done = true;     // true: no countdown is running
    Label* labelTime = nullptr;
};
