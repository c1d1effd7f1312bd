// What a seated player is shown: the popups of both inputs.
#pragma once

struct StationMenu {
    virtual ~StationMenu() = default;
    virtual void moveIn(bool delay = false) = 0; // a menu that is in stays
    virtual void moveOut(bool freeOnMovedOut = false) = 0;
};
struct BattleHints {
    virtual ~BattleHints() = default;
    virtual void moveIn(bool delay = false) = 0;
    virtual void moveOut(int direction) = 0; // -1: to the left; then it ends
};
