// The parts of a level take in what upgrades bring: each has the ability to find a place for it.
#pragma once
#include "game/Owned.h"

class Node;

// A player's HUD, in the group "hud".
struct HudPlace : Owned {
    virtual Node* addHudElement(Node* element) = 0;
    virtual void moveIn() {}
    virtual void moveOut() {}
    virtual void immediateMoveOut() {}
};

// Shows a player hints, in the group "tutorial-manager".
struct HintPlace : Owned {
    virtual void addIfOpen(Node* parent, const std::string& id) = 0;
    virtual void activate() = 0; // while the player has the controls
    virtual void deactivate() = 0;
};
