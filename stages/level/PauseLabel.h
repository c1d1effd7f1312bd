// Shows at the upper edge that the game is paused.
#pragma once
#include "engine/math/Easing.h"
#include "engine/ui/PanelBox.h"
#include "game/Listeners.h"

class PauseLabel : public PanelBox, public PauseListener {
    NODE(PauseLabel, PanelBox)
public:
    void moveIn();
    void moveOut();
    void pauseChanged() override;
    void onBuilt() override { join("pauseL"); }
    void onReady() override;

private:
    void slideTo(double y, Way way);
    bool isIn = false;
    Weak<Tween> sliding;
};
