// Several drops that fly as one. The class Drops uses bundles through this interface; the second Tarrow's
// Bundle implements it.
#pragma once
#include "content/shared/CarryInfluence.h"
#include "systems/data/SaveRecord.h"

class DropBundle : public Node2D, public InfluenceBundle, public Saveable {
    NODE(DropBundle, Node2D)
public:
    uint32_t UID = 0;
    Vec2 center; // the middle of its members, which clients get from the host

    // Called on the host. Takes the drops of `group` away from the player. If `isLed`, the bundle follows the
    // player's Tarrow; otherwise it flies in the direction `aim`.
    virtual void start(const std::vector<Carryable*>& /*group*/, const std::string& /*playerId*/,
                       Vec2 /*aim*/, bool /*isLed*/) {}
    virtual void addCarryable(Carryable* /*carryable*/, double /*duration*/) {} // called on each peer
    bool startedInCenter() const override { return false; }
    void removeCarryInfluence(CarryInfluence*) override {}
    void keep(SaveRecord&) override {}
};
