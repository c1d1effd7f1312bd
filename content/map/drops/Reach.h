// What the session will answer.
#pragma once
#include "engine/net/Net.h"
#include "game/Tarrows.h"

inline double get_drop_sync_distance(const std::string&) { return 2000; }
// The host and this peer pass for any player, other peers only for an existing Tarrow with their
// peerId.
inline bool senderControls(std::string_view playerId) {
    int sender = net().sender();
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    return sender == net().ownId() || sender == HOST || (tarrow && tarrow->peerId == sender);
}
