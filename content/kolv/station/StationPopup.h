// Shows a seated player what can be done in the seat, and with which keys.
#pragma once
#include "content/kolv/station/StationMenus.h"
#include "gui/popup/SlidingPanel.h"

class StationPopup : public SlidingPanel, public StationMenu {
    NODE(StationPopup, SlidingPanel)
public:
    void moveIn(bool delay = false) override;
    void moveOut(bool freeOnMovedOut = false) override;
    std::string actionAt(Vec2 pointer) const override;
    void onReady() override;
};
