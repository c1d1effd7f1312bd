// Which Tarrow a player has chosen, who that player is, and where the Tarrow stood when the run was left.
#pragma once
#include "engine/core/Object.h"
#include "engine/core/Value.h"
#include "game/loadout/TemporaryBuff.h"

class Tarrow;

struct LoadoutTarrow {
    std::string teamId, playerId, playerName;
    std::string tarrowId, skinId, colorId;
    bool remapColorIdPerPalette = false;
    int deviceId = 0; // -1: whatever is connected
    bool tutorialsActive = false;
    int peerId = 0; // of the player's machine; the host is 1, 0 is nobody yet
    std::string platformId, cloudId;

    Weak<Tarrow> tarrow; // while it is played
    Vec2 position;
    std::vector<TemporaryBuff> temporaryBuffs;

    // For another run or list: peer and Tarrow are not taken along.
    std::shared_ptr<LoadoutTarrow> duplicate() const;
    void resetState(); // where it stood, its Tarrow and its buffs

    Dict serialize() const; // for files, without the peer; what is missing there gets its default
    void deserialize(const Dict& d);
    Bytes to_bytes() const; // for peers; none if the bytes are damaged
    static std::shared_ptr<LoadoutTarrow> from_bytes(const Bytes& data);
};
