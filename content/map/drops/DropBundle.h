// Drops on their way together: what the registry has to know of a bundle. A kind of Tarrow brings it.
#pragma once
#include "content/shared/CarryInfluence.h"
#include "systems/data/SaveRecord.h"

class DropBundle : public Node2D, public InfluenceBundle, public Saveable {
    NODE(DropBundle, Node2D)
public:
    uint32_t UID = 0;
    Vec2 center; // of its members; on clients, where the host has it

    // On the host, with what that player's Tarrow carried until now. Led, it follows that one.
    virtual void start(const std::vector<Carryable*>& /*group*/, const std::string& /*playerId*/,
                       Vec2 /*aim*/, bool /*isLed*/) {}
    virtual void addCarryable(Carryable* /*carryable*/, double /*duration*/) {} // on each peer
    bool startedInCenter() const override { return false; }
    void removeCarryInfluence(CarryInfluence*) override {}
    void keep(SaveRecord&) override {}
};
