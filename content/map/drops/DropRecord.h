// A drop in a packet: a new one, or an existing one for a peer that joins.
#pragma once
#include "systems/network/PackedByteStream.h"
#include <optional>

class Carryable;
struct DropSpawn;

struct DropRecord {
    int uid = -1;
    int type = 0; // index into DROP_SCENES in systems/data/Content.h
    int team = 0; // 0 for none
    Vec2 position, impulse;
    double gravityScale = 1, linearDamping = 0; // 1 and 0 together: it keeps those of its scene
    std::vector<int> carriers{};                // numbers of players: 1 for "player1"
    std::optional<Bytes> data{};                // only for kinds with data of their own

    static DropRecord of(const DropSpawn& spawn, int uid);
    static DropRecord of(const Carryable& drop);
    void write(PackedByteStream& out) const;
    static std::optional<DropRecord> read(PackedByteStream& in); // none if the packet is cut short or invalid
};
