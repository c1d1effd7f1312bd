// A player's miner: what all kinds have in common.
#pragma once
#include "content/shared/Carrier.h"
#include "content/tarrow/TemporaryBuff.h"
#include "engine/scene/Node2D.h"
#include "systems/camera/CameraTarget.h"

class Tarrow : public Node2D, public Carrier, public CameraTarget {
    NODE(Tarrow, Node2D)
public:
    std::string techId, skinId, colorId; // its player and team stand in CameraTarget
    int peerId = 1;
    int deviceId = 0; // -1 any, 0 keyboard and mouse, from 1 on the pads
    bool isInsideStation = false;
    std::vector<TemporaryBuff> temporaryBuffs;

    // ---- carrying: asked for at the registry of drops, which has every peer do it ----
    std::vector<Weak<Carryable>> carriedCarryables; // in the order in which it took them
    virtual void attachCarry(Carryable* carryable);
    virtual void dropCarry(Carryable* carryable);
    virtual void _attachCarryInternal(Carryable* carryable);
    void _dropCarryInternal(Carryable* carryable) override;
    std::string carryingTeam() const override { return teamId; }

    void addAddition(Node* addition); // what it wears: a child that serves its team and player
    virtual void setSkin(const std::string& skin, const std::string& color) {
        skinId = skin, colorId = color;
    }
    virtual Dict serialize() const { return {}; }
    virtual void deserialize(const Dict&) {}
};
