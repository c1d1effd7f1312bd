// Counts how often nodes were told to rest, to stand still or to go on. Only when the count has changed does
// the physics check again which of its bodies stand still.
#pragma once
#include "engine/scene/Program.h"

struct RestChanges : Room {
    uint64_t count = 1;
};
