// A run at once, for pictures, trials and tests that don't care for the hall before it.
#pragma once
#include <string>

// On the host, with all members of the lobby, in a small mine. Whoever comes later may take over the free
// Tarrow.
void setOff(bool leavesOneFree = false, const std::string& kolvId = "kolv1");
