// An eye in the wall. The player who takes it can set it down somewhere and come back to it, as with the
// suit's own teleporter, again and again.
#pragma once
#include "content/caves/FindCave.h"

class TeleportCave : public FindCave {
    NODE(TeleportCave, FindCave)
public:
    std::string forPlayerId; // the owner, who keeps it after leaving and returning

    bool canUse(Tarrow* tarrow, int what) const override;
    void keep(SaveRecord& save) override;
    void frame(double dt) override;

protected:
    void take(Tarrow& tarrow) override;
    void showState() override;
};
