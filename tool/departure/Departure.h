// A run at once, for pictures, trials and tests that don't care for the hall before it.
#pragma once
#include "systems/Const.h"
#include <string>

// On the host, with all members of the lobby. Whoever comes later may take over the free
// Tarrow.
void setOff(bool leavesOneFree = false, const std::string& kolvId = "kolv1",
            std::string_view mapSize = Const::MAP_SMALL);
