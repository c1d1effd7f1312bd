// A player's choice of Tarrow, the player's identity, and the Tarrow's state when the run was left.
#pragma once
#include "engine/core/Object.h"
#include "engine/core/Value.h"
#include "game/loadout/TemporaryBuff.h"

class Tarrow;

struct LoadoutTarrow {
    std::string teamId, playerId, playerName;
    std::string tarrowId, skinId, colorId;
    bool remapColorIdPerPalette = false;
    int deviceId = 0; // -1: any device
    bool tutorialsActive = false;
    int peerId = 0; // peer id of the player's machine: 1 is the host, 0 nobody yet
    std::string platformId, cloudId;

    Weak<Tarrow> tarrow; // empty outside a run
    Vec2 position;
    std::vector<TemporaryBuff> temporaryBuffs;

    // A copy for another run or list, without peer id and Tarrow.
    std::shared_ptr<LoadoutTarrow> duplicate() const;
    void resetState(); // clears position, Tarrow and buffs

    Dict serialize() const; // for files, without the peer id; missing fields get their default
    void deserialize(const Dict& d);
    Bytes toBytes() const; // for packets; fromBytes gives nullptr if they are damaged
    static std::shared_ptr<LoadoutTarrow> fromBytes(const Bytes& data);
};
