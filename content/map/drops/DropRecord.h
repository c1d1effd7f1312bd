// A drop as packets hold it: a new one, or one in its present state for a peer that joins.
#pragma once
#include "systems/network/PackedByteStream.h"
#include <optional>

class Carryable;
struct DropSpawn;

struct DropRecord {
    int uid = -1;
    int type = 0; // index into DROP_SCENES
    int team = 0; // 0 for none
    Vec2 position, impulse;
    double gravityScale = 1, linearDamping = 0; // 1 and 0: as its scene has them
    std::vector<int> carriers{};                // numbers of players
    std::optional<Bytes> data{};                // of kinds that have some

    static DropRecord of(const DropSpawn& spawn, int uid);
    static DropRecord of(const Carryable& drop);
    void write(PackedByteStream& out) const;
    static std::optional<DropRecord>
    read(PackedByteStream& in); // none if the packet is cut short or makes no sense
};
