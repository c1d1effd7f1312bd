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

    Weak<Tarrow> tarrow; // the Tarrow in the level; empty outside a run
    Vec2 position;
    std::vector<TemporaryBuff> temporaryBuffs;

    // A copy for another run or list, without the peer id and the Tarrow in the level.
    std::shared_ptr<LoadoutTarrow> duplicate() const;
    void resetState(); // forgets the state in the run: position, Tarrow and buffs

    Dict serialize() const;          // for files, without `peerId` and `cloudId`
    void deserialize(const Dict& d); // missing fields get their default
    Bytes toBytes() const;           // for packets
    // Returns nullptr if the bytes are damaged.
    static std::shared_ptr<LoadoutTarrow> fromBytes(const Bytes& data);
};
