/*
 * Looks up values by team id alone; `playerId` plays no part.
 */
#include "game/Owned.h"
#include "systems/data/Data.h"

double Owned::value(std::string_view key) const { return Data->ofOr(teamId, key, 0).real(); }
