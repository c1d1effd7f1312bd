// An eye in the wall. The player who takes it can set it down anywhere and teleport back to it, again and
// again, as with the gadget OneWayTeleporter.
#pragma once
#include "content/caves/FindCave.h"

class TeleportCave : public FindCave {
    NODE(TeleportCave, FindCave)
public:
    // The player who took the teleporter. After leaving the game and returning, this player gets it again.
    std::string forPlayerId;

    bool canUse(Tarrow* tarrow, int what) const override;
    void keep(SaveRecord& save) override;
    void frame(double dt) override;

protected:
    void take(Tarrow& tarrow) override;
    void showState() override;
};
