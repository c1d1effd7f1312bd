// The fortified base of a team: monsters attack it, gadgets stand on it and below it.
//
// Its health is a property that `changeKolvHealth` of `Data` alone writes.
#pragma once
#include "engine/scene/Node2D.h"
#include "systems/data/Data.h"

class Kolv : public Node2D, public PropertyListener {
    NODE(Kolv, Node2D)
public:
    std::string teamId, techId;

    void init(); // once it has its team and place

    // Slots "primarygadget", "cellar", "kolvsurface" and "kolvbackside", plain or behind the owner's id.
    void addGadget(Node* gadget, const std::string& ownerId, const std::string& slot);
    void placeInCellar(Node* gadget); // left, then right
    void autoheal();                  // shows that it heals

    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
};
