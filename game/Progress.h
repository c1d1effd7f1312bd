// The host's progress as clients get it with the start of a stage: there `Unlocks` answers from it.
#pragma once
#include "engine/core/Value.h"

Dict unlocksForClients();
int availableBadges(); // for rewards that are still locked; what was bought stays paid for
