// Counts how often nodes were told to stand still or to go on. The physics compares its bodies only after
// that.
#pragma once
#include "engine/scene/Program.h"

struct RestChanges : Room {
    uint64_t count = 1;
};
