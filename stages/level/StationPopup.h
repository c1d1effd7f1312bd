// Tells a player who has sat down at a station what there is to do, and which key does it. It takes no input.
#pragma once
#include "content/kolv/station/StationStage.h"
#include "engine/math/Easing.h"
#include "engine/ui/PanelBox.h"
#include "systems/options/Options.h"

class StationPopup : public PanelBox, public StationMenu, public GamepadListener {
    NODE(StationPopup, PanelBox)
public:
    int deviceId = 0; // whose keys it names
    bool isIn = false;
    void moveIn(bool delay = false) override;
    void moveOut(bool freeOnMovedOut = false) override;

    void onInputMethodChanged() override;
    void onBuilt() override { join("gamepadListeners"); }
    void onReady() override;

private:
    Vec2 outside() const; // below the lower edge
    void slideTo(Vec2 goal, Way way, double delay = 0);
    Weak<Tween> sliding;
};
