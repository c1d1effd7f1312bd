// Whose thing a remote call may be about: limits for its class record, beside those of engine/net/Limits.h.
#pragma once
#include "engine/net/Limits.h"

namespace limits {
bool isSendersPlayer(const Limit&, const Object&, const Value&);
}
// The id of a player whom the sender's machine steers, as a text or as its number in packets. The host speaks for all.
constexpr Limit sendersPlayer{"a player of its own", limits::isSendersPlayer};
