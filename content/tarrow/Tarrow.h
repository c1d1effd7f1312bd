// A player's miner: what all kinds have in common.
#pragma once
#include "content/tarrow/TemporaryBuff.h"
#include "engine/scene/Node2D.h"

class Tarrow : public Node2D {
    NODE(Tarrow, Node2D)
public:
    std::string playerId, teamId, techId, skinId, colorId;
    int peerId = 1;
    int deviceId = 0; // -1 any, 0 keyboard and mouse, from 1 on the pads
    bool isInsideKolv = false, isInsideStation = false;
    std::vector<TemporaryBuff> temporaryBuffs;

    virtual void setSkin(const std::string& skin, const std::string& color) {
        skinId = skin, colorId = color;
    }
    virtual Dict serialize() const { return {}; }
    virtual void deserialize(const Dict&) {}
};
