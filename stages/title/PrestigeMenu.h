// The prestige leaderboard in the title. Without a network it shows a message, and loads the board once there
// is a network again.
#pragma once
#include "engine/ui/PanelBox.h"

class PrestigeMenu : public PanelBox {
    NODE(PrestigeMenu, PanelBox)
public:
    void loadData(); // called when the panel opens
    void frame(double dt) override;

private:
    bool lastNetworkStatus = true;
};
