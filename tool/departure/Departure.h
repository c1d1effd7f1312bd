// Starts a run at once, for pictures, trials and tests that don't need the hall.
#pragma once
#include "systems/Const.h"
#include <string>

// Must be called on the host. All members of the lobby take part. With `leavesOneFree` there is one more
// Tarrow, for a player who joins later.
void setOff(bool leavesOneFree = false, const std::string& kolvId = "kolv1",
            std::string_view mapSize = Const::MAP_SMALL);
