// Counts how often nodes were told to rest, to stand still or to go on. The physics only checks whether this
// concerns its bodies after the count has changed.
#pragma once
#include "engine/scene/Program.h"

struct RestChanges : Room {
    uint64_t count = 1;
};
