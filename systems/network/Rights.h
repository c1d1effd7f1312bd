// Whose things a remote call may be about: limits for its class record, beside those of engine/net/Limits.h.
// The host speaks for all players, so each of these accepts whatever it says.
#pragma once
#include "engine/net/Limits.h"

namespace limits {
bool isSender(const Limit&, const Object&, const Value&);
bool isSendersPlayer(const Limit&, const Object&, const Value&);
bool isSendersTeam(const Limit&, const Object&, const Value&);
bool isNearSender(const Limit&, const Object&, const Value&);
} // namespace limits

// The id of its machine.
constexpr Limit senderItself{"its own id", limits::isSender};
// The id of a player whom the sender's machine steers, as a text or as its number in packets.
constexpr Limit sendersPlayer{"a player of its own", limits::isSendersPlayer};
// The team of such a player, or "" for nobody's.
constexpr Limit sendersTeam{"a team that it plays for", limits::isSendersTeam};
// A place near such a player. Leave room for the way that it flies while the call travels.
constexpr Limit nearSender(double pixels) {
    return {"a place near its players", limits::isNearSender, 0, pixels};
}

// A count of ticks: no session runs for centuries.
constexpr Limit tickCount = between(0, 1e12);
// What the list of members holds in a byte: the number of a player, team, colour ...
constexpr Limit smallNumber = between(0, 255);
