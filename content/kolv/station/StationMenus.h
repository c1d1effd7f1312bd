// Interfaces of the popups that show a seated player the keys: at rest, and in battle.
#pragma once

struct StationMenu {
    virtual ~StationMenu() = default;
    virtual void moveIn(bool delay = false) = 0; // does nothing if the menu is already visible
    virtual void moveOut(bool freeOnMovedOut = false) = 0;
};
struct BattleHints {
    virtual ~BattleHints() = default;
    virtual void moveIn(bool delay = false) = 0;
    virtual void moveOut(int direction) = 0; // -1: to the left, 1: to the right, 0: down. Ends the popup
};
