// Limits for remote calls: they let a peer act only for its own players. Use them like those of
// engine/net/Limits.h. Calls from the host always pass, as it acts for all players.
#pragma once
#include "engine/net/Limits.h"

namespace limits {
bool isSender(const Limit&, const Object&, const Value&);
bool isSendersPlayer(const Limit&, const Object&, const Value&);
bool isSendersTeam(const Limit&, const Object&, const Value&);
bool isNearSender(const Limit&, const Object&, const Value&);
} // namespace limits

// Accepts only the caller's own peer id.
constexpr Limit senderItself{"its own id", limits::isSender};
// Accepts the id or number of a player that the caller controls.
constexpr Limit sendersPlayer{"a player of its own", limits::isSendersPlayer};
// Accepts the team of a player that the caller controls, or "" for no team.
constexpr Limit sendersTeam{"a team that it plays for", limits::isSendersTeam};
// Accepts places near a player that the caller controls. `pixels` must include the distance that the player
// may fly while the call is on its way.
constexpr Limit nearSender(double pixels) {
    return {"a place near its players", limits::isNearSender, 0, pixels};
}

// Accepts any possible number of ticks.
constexpr Limit tickNumber = between(0, 1e12);
// Accepts numbers that fit into a byte: of a player, team or colour.
constexpr Limit smallNumber = between(0, 255);
