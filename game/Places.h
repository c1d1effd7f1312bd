// What gadgets and rules can ask of two parts of a player's view: the HUD and the hints.
#pragma once
#include "game/Owned.h"

class Node;

// A player's HUD; group "hud".
struct HudPlace : Owned {
    virtual Node* addHudElement(Node* element) = 0;
    virtual void moveIn() {}
    virtual void moveOut() {}
    virtual void immediateMoveOut() {}
};

// Shows hints to a player; group "tutorial-manager".
struct HintPlace : Owned {
    virtual void addIfOpen(Node* parent, const std::string& id) = 0;
    virtual void activate() = 0; // called when players get control of their Tarrows
    virtual void deactivate() = 0;
};
