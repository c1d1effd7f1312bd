// The leaderboard of prestige over the title. Without a network it says so once, and reads the board anew
// when there is one again.
#pragma once
#include "engine/ui/PanelBox.h"

class PrestigeMenu : public PanelBox {
    NODE(PrestigeMenu, PanelBox)
public:
    void loadData(); // as the panel opens
    void frame(double dt) override;

private:
    bool last_network_status = true;
};
