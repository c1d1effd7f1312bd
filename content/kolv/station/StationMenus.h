// Interfaces of the popups that show a seated player the keys: at rest, and in battle.
#pragma once
#include "engine/math/Vec2.h"
#include <string>

struct StationMenu {
    virtual ~StationMenu() = default;
    virtual void moveIn(bool delay = false) = 0; // does nothing if the menu is already visible
    virtual void moveOut(bool freeOnMovedOut = false) = 0;
    virtual std::string actionAt(Vec2 pointer) const = 0; // what a click on a hint does, or ""
};
struct BattleHints {
    virtual ~BattleHints() = default;
    virtual void moveIn(bool delay = false) = 0;
    virtual void moveOut(int direction) = 0; // -1: to the left, 1: to the right, 0: down. Ends the popup
};
